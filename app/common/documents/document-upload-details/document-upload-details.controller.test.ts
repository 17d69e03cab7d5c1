import { expect, test, vi } from "vitest";
import { provide } from "@/registry";
import type { DocumentMetadata } from "../document";
import { DocumentCacheService } from "../document-cache.service";
import { DocumentUploadDetailsController } from "./document-upload-details.controller";

const details = {
  comment: "Read it",
  important: true,
  active: false,
  dueDate: "2026-12-31T12:00:00.000Z",
  reminders: [{ hours: "24" }],
};

test.each([
  ["a group", details],
  ["a search", { meta: details }],
])("a file from the list of %s keeps what is said of it when its name changes", (_, flags) => {
  const updateDocument = vi.fn(async () => undefined);
  provide(DocumentCacheService, { updateDocument });
  const file = { galleryId: "d1", groupId: "g1", filename: "report.pdf", type: "", ...flags };
  const vm = new DocumentUploadDetailsController(
    { documentMetaData: file as DocumentMetadata },
    () => undefined,
  );
  vm.title.typed = "Q3 report";
  vm.done();
  expect(updateDocument).toHaveBeenCalledWith("g1", "d1", "Q3 report.pdf", details);
});
