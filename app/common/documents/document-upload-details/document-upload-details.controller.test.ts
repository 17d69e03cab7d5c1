/*
 * Saves a renamed file three times through the dialog's controller: first the loading fails, then
 * the update, then both succeed. The rows cover flags on the record itself, flags under meta, and
 * a file of an event, which is loaded by a request of its own.
 */
import { expect, test, vi } from "vitest";
import { provide } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { DocumentMetadata } from "../document";
import { DocumentCacheService } from "../document-cache.service";
import { DocumentDataService } from "../document-data.service";
import { DocumentUploadDetailsController } from "./document-upload-details.controller";

const flags = {
  comment: "Read it",
  important: true,
  active: false,
  dueDate: "2026-12-31T12:00:00.000Z",
  reminders: [{ hours: "24" }],
};

test.each([
  ["a group", flags],
  ["a search", { meta: flags }],
  ["an event", { ...flags, type: "event" }],
])(
  "a file from the list of %s keeps what others say of it when its name changes",
  async (_, own) => {
    const closeModal = vi.fn();
    const updateDocument = vi.fn().mockRejectedValueOnce(new Error("500"));
    const file = { galleryId: "d1", groupId: "g1", filename: "report.pdf", type: "", ...own };
    let present = file as DocumentMetadata;
    // Reads present at the time of the call, so the second and third attempts get what is assigned
    // to it later; the first call fails.
    const load = vi.fn(async () => present).mockRejectedValueOnce(new Error("500"));
    provide(DocumentDataService, {
      findMetadataForEventDocument: load,
      findGroupGalleryMetadata: async () => [await load()],
    });
    provide(DocumentCacheService, { updateDocument });
    // Hands the promise back as it is, so a failed load reaches the catch in save.
    provide(ServerErrorService, { told: (_text, answer) => answer });
    const vm = new DocumentUploadDetailsController({ documentMetaData: present }, closeModal);
    vm.details.title = "Q3 report";
    // Somebody else has changed the comment meanwhile. Only the title was edited here, so the new
    // comment must survive.
    present = { ...file, ...flags, meta: undefined, comment: "Read page 4" } as DocumentMetadata;
    await vm.done();
    expect(updateDocument).not.toHaveBeenCalled();
    await vm.done();
    expect([closeModal.mock.calls, vm.hasUnsavedChanges()]).toEqual([[], true]);
    await vm.done();
    const details = { ...flags, comment: "Read page 4" };
    expect(updateDocument).toHaveBeenCalledWith("g1", "d1", "Q3 report.pdf", details);
    expect(closeModal).toHaveBeenCalledOnce();
  },
);
