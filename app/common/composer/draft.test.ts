/*
 * Takes drafts through writing, uploading, sending, failing and being offered when their group is
 * gone. Drafts with the same key share the stored entries, so a second `new Draft` plays the app
 * after a restart or another window. The tests finish uploads and deliveries by hand, which lets
 * them look at the states in between. The services around the draft are fakes that each test gets
 * anew, except `deleteUnheld` and `openWindows`, which all tests share.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { UserService } from "@/base/session/user.service";
import { storedEntry } from "@/base/storage/stored-entry";
import { DocumentCacheService } from "@/common/documents/document-cache.service";
import { FileUpload } from "@/common/documents/upload/file-upload";
import { UploadDocumentService } from "@/common/documents/upload/upload-document.service";
import { ImageUrlService } from "@/common/images/image-url.service";
import type { Message } from "@/common/messages/message";
import { inject, provide } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { Draft, hasDrafts, wordsOfDrafts } from "./draft";
import { DraftsService } from "./drafts.service";
import { offerDraftOf } from "./lost-draft";
import { beginVoiceDraft, hasVoiceDrafts, keepVoiceDraft } from "./voice-drafts";

/**
 * `vi.mock` is lifted above the imports, so the set that its factory uses has to be lifted as
 * well.
 */
const openWindows = vi.hoisted(() => new Set<string>());
vi.mock("@/base/storage/open-windows", () => ({
  nameOfWindow: () => "sender",
  otherOpenWindows: async () => openWindows,
}));

const target = { refType: "refTypeGroupMessage", refId: "g1" } as const;
const quoteMessage = { id: "m1", content: "Why?" } as Message;
const deleteUnheld = vi.fn(async () => undefined);
let uploads: FileUpload[];
let user: { signInNumber: number; getUserId: () => string };

beforeEach(() => {
  uploads = [];
  user = { signInNumber: 1, getUserId: () => "u1" };
  provide(UserService, user);
  provide(DocumentCacheService, { deleteUnheld });
  provide(ImageUrlService, { galleryMediumPreview: (_, id) => `/${id}/medium` });
  provide(UploadDocumentService, {
    uploadDocuments: async (_target, files, wish) => {
      uploads = files.map((file) => new FileUpload(file));
      // This call is what puts an upload into the draft and starts the watcher there. The fake
      // then returns without finishing anything; `end` does that later.
      for (const upload of uploads) wish?.onProgress?.(upload);
      return uploads;
    },
  });
});

/**
 * The document has to be set before the state: the draft watches the state synchronously and reads
 * the gallery id at that moment. The other way round it would find no id and take the upload out.
 */
function end(upload: FileUpload, isFine = true): void {
  if (isFine) upload.document = { galleryId: upload.file.name } as FileUpload["document"];
  upload.state = isFine ? "done" : "failed";
}
const storedNames = (draft: Draft) =>
  draft.message.addedDocuments?.map(({ galleryId }) => galleryId);

test("each group has its own words, quote and files, also after a restart", async () => {
  const draft = inject(DraftsService).of("g1");
  draft.change({ messageContent: "<p>Hi</p>", quoteMessage });
  await draft.attach(target, [new File(["x"], "a.png"), new File(["x"], "b.pdf")]);
  expect(draft.isUploading).toBe(true);
  end(uploads[0]!);
  end(uploads[1]!, false);

  expect(inject(DraftsService).of("g2").message).toEqual({ messageContent: "" });
  const { message } = new Draft("g1");
  expect(message).toMatchObject({ messageContent: "<p>Hi</p>", quoteMessage });
  // Only the picture is listed, because `b.pdf` failed and so never reached the stored message.
  expect(message.addedDocuments).toMatchObject([{ isImage: true, imageUrl: "/a.png/medium" }]);
  await draft.send(async () => true);
  // The quote is checked by itself, as `isEmpty` looks only at words and files.
  expect([draft.isEmpty, new Draft("g1").message.quoteMessage]).toEqual([true, undefined]);
});

test("what is written while a message is on its way stays, and the message comes back if it fails", async () => {
  const draft = inject(DraftsService).of("g1");
  draft.change({ messageContent: "<p>One</p>", quoteMessage });
  let answer = (_isSent: boolean) => {};
  const deliver = vi.fn(() => new Promise<boolean>((resolve) => (answer = resolve)));
  const failing = draft.send(deliver);
  // `send` runs up to `deliver` without a pause, so the call has been made and `answer` is set
  // before anything is awaited.
  expect(deliver).toHaveBeenCalledWith({ messageContent: "<p>One</p>", quoteMessage });
  // The draft is empty, but the message still counts among those that are leaving.
  expect([draft.isEmpty, hasDrafts()]).toEqual([true, true]);

  draft.change({ messageContent: "<p>Two</p>" });
  answer(false);
  await failing;
  // The returned words go in front of the newer ones. The old quote comes back because no new one
  // was chosen meanwhile.
  expect(draft.message).toMatchObject({ messageContent: "<p>One</p><p>Two</p>", quoteMessage });

  const arriving = draft.send(deliver);
  draft.change({ messageContent: "<p>Three</p>" });
  answer(true);
  await arriving;
  expect(draft.message).toEqual({ messageContent: "<p>Three</p>" });
  await draft.send(async () => true);
  expect(hasDrafts()).toBe(false);
});

test("another window takes a message back only when the one that was sending it is gone", async () => {
  const draft = inject(DraftsService).of("g1");
  draft.change({ messageContent: "<p>One</p>", quoteMessage });
  // This delivery never ends, so the message stays among those that are leaving.
  void draft.send(() => new Promise(() => undefined));
  // No window counts as open here. Just the draft's own record of what it is sending keeps it from
  // taking the message back.
  await draft.takeLeft();
  openWindows.add("sender");
  // This draft has no such record, so now it is the open window "sender" that holds the message
  // back.
  const elsewhere = new Draft("g1");
  await elsewhere.takeLeft();
  expect([elsewhere.isEmpty, hasDrafts()]).toEqual([true, true]);

  openWindows.clear();
  // The callback runs before the message is given back, so "Two" is already in the draft and "One"
  // is put before it.
  await elsewhere.takeLeft(() => elsewhere.change({ messageContent: "<p>Two</p>" }));
  expect(elsewhere.message).toEqual({ messageContent: "<p>One</p><p>Two</p>", quoteMessage });
  expect(storedEntry("leavingMessages").value).toEqual({});
});

test("what the version before was sending when it was closed stands before what was written since", async () => {
  // Messages are given back from last to first, each at the front: "Three", then "Two Three", then
  // "One Two Three".
  const leaving = [{ messageContent: "<p>One</p>" }, { messageContent: "<p>Two</p>" }];
  storedEntry("newMessage").value = { g1: { messageContent: "<p>Three</p>", leaving } };
  const draft = new Draft("g1");
  await draft.takeLeft();
  expect(draft.message).toEqual({ messageContent: "<p>One</p><p>Two</p><p>Three</p>" });
});

test("a file that did not arrive waits for another try, also when the words have gone", async () => {
  const draft = inject(DraftsService).of("g1");
  await draft.attach(target, [new File(["x"], "photo.jpg")]);
  end(uploads[0]!, false);
  expect([draft.isUploading, draft.isEmpty, draft.uploads.length]).toEqual([false, true, 1]);
  // Sending drops the uploads from the draft except failed ones, so the photo is still there to be
  // tried again.
  await draft.send(async () => true);
  // This plays the second try. The watcher from `attach` still runs, since a failure does not stop
  // it.
  uploads[0]!.state = "running";
  expect(draft.isUploading).toBe(true);
  end(uploads[0]!);
  expect(storedNames(draft)).toEqual(["photo.jpg"]);
});

test("a file that was taken out, or belongs to somebody who has left, does not come back", async () => {
  const draft = inject(DraftsService).of("g1");
  await draft.attach(target, [new File(["x"], "a.pdf"), new File(["x"], "b.pdf")]);
  draft.remove(uploads[0]!, target);
  // The upload had no gallery id when it was taken out, so nothing could be deleted then. It is
  // deleted now, when it arrives and is no longer in the draft.
  end(uploads[0]!);
  expect(storedNames(draft)).toBeUndefined();
  expect(deleteUnheld.mock.lastCall).toEqual(["g1", ["a.pdf"]]);

  // The watcher compares this number with the one it saw when the file was attached. They differ
  // now, so `b.pdf` is ignored.
  user.signInNumber++;
  appEvents.emit("user:signout");
  end(uploads[1]!);
  expect(storedNames(inject(DraftsService).of("g1"))).toBeUndefined();
});

test.each([
  ["a document of a group", "refTypeGroupMessage", "a.pdf", [["g1", ["a.pdf"]]]],
  ["a picture, which nobody else sees yet", "refTypeGroupMessage", "a.png", []],
  ["a document of a comment", "refTypeChannelArticleComment", "a.pdf", []],
] as const)("what becomes of %s that is taken out", async (_, refType, name, deleted) => {
  // The calls are compared in full below, and those of earlier tests would be among them.
  deleteUnheld.mockClear();
  const draft = inject(DraftsService).of("g1");
  await draft.attach({ refType, refId: "g1" }, [new File(["x"], name)]);
  end(uploads[0]!);
  draft.remove(draft.message.addedDocuments![0]!, { refType, refId: "g1" });
  expect(draft.isEmpty).toBe(true);
  expect(deleteUnheld.mock.calls).toEqual(deleted);
});

test.each([
  ["<p>&nbsp;</p>", true],
  ["<p><br></p>", true],
  ['<p><img src="a"></p>', false],
  ["<p>0</p>", false],
])("%s is nothing to send: %s", (messageContent, isEmpty) => {
  const draft = new Draft("g1");
  draft.change({ messageContent });
  expect(draft.isEmpty).toBe(isEmpty);
});

test("what was being written in a group that is gone can be copied, and is gone then", async () => {
  const popups = inject(VlPopupService);
  inject(DraftsService).of("g1").change({ messageContent: "<p>Hi<br>all</p>" });
  inject(DraftsService).of("g2").change({ messageContent: "<p>Well done</p>" });
  expect(wordsOfDrafts()).toBe("Hi\nall\n\nWell done");
  // Not awaited yet, because it ends only after the popup is closed.
  const isDone = offerDraftOf("g1", "Pier");
  const [popup] = popups.popups;
  expect(popup!.content).toMatchObject({ title: "Pier", input: { value: "Hi\nall" } });
  // The words stay stored while the popup is open and are removed once it has closed.
  expect(wordsOfDrafts()).toContain("Hi");
  popup!.close();
  await isDone;
  expect(wordsOfDrafts()).toBe("Well done");
});

test("of a group that is gone, nobody is asked for a file that was added there", async () => {
  const draft = inject(DraftsService).of("g1");
  await draft.attach(target, [new File(["x"], "a.png")]);
  end(uploads[0]!);
  expect(hasDrafts()).toBe(true);
  // Awaiting this directly works only because no popup opens: there are no words, and files are
  // dropped without a question.
  await offerDraftOf("g1", "Pier");
  expect(hasDrafts()).toBe(false);
});

test("what was still being said in a group that is gone is heard out and offered", async () => {
  const popups = inject(VlPopupService);
  beginVoiceDraft("g1");
  const isDone = offerDraftOf("g1", "Pier");
  const recording = { name: "voice.m4a", dataUrl: "data:audio/mp4;base64,AAAA" };
  // The speaker has to be the user who is signed in, "u1". For anybody else the recording would be
  // set aside and not offered here.
  keepVoiceDraft("g1", recording, "u1");
  // The offer continues only after its watcher has noticed that the speaking is over, which takes
  // a moment.
  await vi.waitFor(() =>
    expect(popups.popups[0]?.content).toMatchObject({ title: "common.label.voicemessage: Pier" }),
  );
  popups.popups[0]!.close();
  await isDone;
  expect(hasVoiceDrafts()).toBe(false);
});
