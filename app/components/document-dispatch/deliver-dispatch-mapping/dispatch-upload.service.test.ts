/*
 * Tests DispatchUploadService from the chosen files to the last popup, with fakes that write
 * uploads and deletions into `steps` in their order. `present` is the list of the back end, and
 * `ends` says how each file fares. `whileSending` lets something happen after a file was handled
 * and before the service hears of it. All of them are set anew before each test.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { UserService } from "@/base/session/user.service";
import { DocumentDispatchDataService } from "@/common/document-dispatch/document-dispatch-data.service";
import { DocumentDataService } from "@/common/documents/document-data.service";
import { FileUpload } from "@/common/documents/upload/file-upload";
import { UploadDocumentService } from "@/common/documents/upload/upload-document.service";
import { inject, provide } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { DispatchUploadService } from "./dispatch-upload.service";

/** How each file ends, by its name; those without an answer have arrived nevertheless. */
type End = "done" | "failed" | "no answer";

let steps: string[];
let present: { id: string; documentName: string; documentGalleryId?: string }[];
let ends: Record<string, End>;
/**
 * A test raises the number in the middle of an upload, and the service then takes the run for
 * somebody else's.
 */
let user: { signInNumber: number; signedIn: () => boolean };
let whileSending: () => void;
let mayLoad: boolean;
const service = () => inject(DispatchUploadService);
const popups = () => inject(VlPopupService).popups;
const files = (...names: string[]) => names.map((name) => new File(["x"], name));

beforeEach(() => {
  steps = [];
  present = [{ id: "e1", documentName: "a.pdf" }];
  ends = {};
  user = { signInNumber: 1, signedIn: () => true };
  mayLoad = true;
  whileSending = () => undefined;
  provide(UserService, user);
  provide(DocumentDispatchDataService, {
    loadDocumentDispatchMappingEntries: async () => {
      if (!mayLoad) throw new Error("500");
      return present as never;
    },
    deleteDocumentDispatchMappingEntry: async (_mapping, id) => steps.push(`delete ${id}`),
  });
  // The gallery id serves as the content. "x" equals what `files` puts into each file, while "y"
  // has the same size but another byte.
  provide(DocumentDataService, { getDocument: async ({ galleryId }) => new Blob([galleryId]) });
  provide(UploadDocumentService, {
    async uploadDocuments(_target, sent, { onEnd } = {}) {
      return sent.map((file, place) => {
        const end = ends[file.name] ?? "done";
        const upload = new FileUpload(file);
        // A lost answer looks like a failure to the service, although the document has joined
        // `present`.
        upload.state = end === "done" ? "done" : "failed";
        const entry = { id: `n${place}`, documentName: file.name, documentGalleryId: "x" };
        if (end !== "failed") present = [...present, entry];
        steps.push(`${file.name} ${end}`);
        whileSending();
        onEnd?.(upload);
        return upload;
      });
    },
  });
});

/** Adds the files, and answers what is asked about those that are there already. */
async function add(names: string[], answer?: number): Promise<void> {
  // Not awaited, because the service itself waits for the answer to its question.
  const added = service().addDocuments("m1", files(...names));
  if (answer !== undefined) {
    await vi.waitFor(() => expect(popups()).toHaveLength(1));
    // The number is the place of the button: 0 replaces, 1 keeps both, 2 skips and 3 cancels.
    popups()[0]!.tap(popups()[0]!.content.buttons[answer]!);
  }
  void added;
  // Waits for the entry in `left` to go, not for the promise, which stays open as long as a popup
  // names files.
  await vi.waitFor(() => expect(service().left.m1).toBeUndefined());
}

test("the former document goes when the new one is there, and stays where that was refused", async () => {
  present.push({ id: "e2", documentName: "b.exe" });
  ends = { "b.exe": "failed" };
  await add(["a.pdf", "b.exe"], 0);
  // e1 goes as soon as a.pdf is done, before the next file ends. e2 stays, since nothing has come
  // in its place.
  expect(steps).toEqual(["a.pdf done", "delete e1", "b.exe failed"]);
  await vi.waitFor(() => expect(popups()).toHaveLength(1));
  expect(JSON.stringify(popups()[0]!.content.body)).toContain("b.exe");
});

test("a document whose answer was lost counts as arrived, and replaces the former one, too", async () => {
  ends = { "a.pdf": "no answer" };
  await add(["a.pdf"], 0);
  expect(steps).toEqual(["a.pdf no answer", "delete e1"]);
  expect(popups()).toEqual([]);
});

test("somebody else's document with the name of a file that has failed is not that file", async () => {
  ends = { "a.pdf": "failed" };
  // n9 is new and has the right name, so only its content can tell that it is not the file.
  whileSending = () => present.push({ id: "n9", documentName: "a.pdf", documentGalleryId: "y" });
  await add(["a.pdf"], 0);
  expect(steps).toEqual(["a.pdf failed"]);
  await vi.waitFor(() => expect(popups()).toHaveLength(1));
});

test("of many that have failed, the first and the last are named, as they are written", async () => {
  const names = Array.from({ length: 25 }, (_, place) => `<b>${place}</b>.pdf`);
  ends = Object.fromEntries(names.map((name) => [name, "failed"]));
  await add(names);
  await vi.waitFor(() => expect(popups()).toHaveLength(1));
  const { html } = popups()[0]!.content.body as { html: string };
  const named = html.split("<br>").slice(2);
  // Of 25 names the first 20 are listed, then dots, then the last one: 22 lines, with number 19 at
  // place 19 and number 24 at place 21.
  expect([named.length, named[19], named[20], named[21]]).toEqual([
    22,
    "&lt;b&gt;19&lt;/b&gt;.pdf",
    "...",
    "&lt;b&gt;24&lt;/b&gt;.pdf",
  ]);
});

test("nothing is sent while nobody knows what is there already", async () => {
  mayLoad = false;
  // Loading the list fails here, so the run ends before the upload.
  await add(["c.pdf"]);
  expect(steps).toEqual([]);
});

test("whoever signs in next neither sees the names nor deletes anything", async () => {
  ends = { "a.pdf": "failed" };
  whileSending = () => {
    user.signInNumber = 2;
    appEvents.emit("user:signout");
  };
  await add(["a.pdf"], 0);
  // Gives what is still pending a turn, so that a late popup or deletion would show up below.
  await new Promise((resolve) => setTimeout(resolve));
  expect(steps).toEqual(["a.pdf failed"]);
  expect(popups()).toEqual([]);
});
