/*
 * Runs the upload service against a back end that answers only when a test says so. Each request
 * lands in sent, where arrive and fail end it by hand, so a test can look at the queue while one
 * file is under way and others wait. The user, the company's settings and the notifications are
 * replaced before each test, and tests change the shared variables to steer them.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { setTable, useTables } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { UploadService } from "@/common/files/upload.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import english from "../../../../public/i18n/json/ui-en.json";
import type { DocumentMetadata } from "../document";
import { DocumentCacheService } from "../document-cache.service";
import { DocumentDataService } from "../document-data.service";
import type { FileUpload } from "./file-upload";
import { UploadDocumentService } from "./upload-document.service";

// Pictures pass unchanged, so they keep the name and the size that the tests gave them.
vi.mock("@/common/files/small-picture", () => ({ toSmallPicture: async (file: File) => file }));

const target = { refType: "refTypeChannel", refId: "c1" } as const;
const file = (name: string, size = 1) => {
  const made = new File(["x"], name);
  // The file holds one byte; its own size property hides the real one, so 50 MB need not be
  // allocated.
  Object.defineProperty(made, "size", { value: size });
  return made;
};
const MEGABYTE = 1024 * 1024;

let company: object;
let user: { signInNumber: number; getUserId: () => string; signedIn: () => boolean };
/** Requests that have gone out, and how each ends. */
let sent: { name: string; arrive: () => void; fail: () => void }[];
const error = vi.fn(async () => undefined);

beforeEach(() => {
  // The real English texts are needed because refusals are checked by their wording, such as PNG
  // or 50.01 MB.
  setTable("en", english);
  void useTables(["en"]);
  company = {};
  sent = [];
  error.mockClear();
  user = { signInNumber: 1, getUserId: () => "u1", signedIn: () => true };
  provide(UserService, user);
  // Reads company at each call, so a test may replace it after this.
  provide(TenantConfigurationService, { getTenantProperties: () => company as TenantProperties });
  provide(NotificationFactory, { error });
  provide(UploadService, {
    uploadDocument: <T>(_url: string, { name }: File) =>
      new Promise<T>((resolve, reject) => {
        // The file's name serves as galleryId, which lets tests tell by the id which file has
        // arrived.
        const arrive = () => resolve({ documentMetadata: { galleryId: name } } as T);
        sent.push({ name, arrive, fail: () => reject(new Error("500")) });
      }),
  });
});

// Rows with a title or a body expect a refusal that contains it, the others expect one request. A
// limit of "20" is text, not a number, so the default counts instead and 50 MB still pass; the
// number 20 refuses 21 MB.
test.each([
  { company: { supportedDocumentUploadTypes: ["application/pdf"] }, name: "a.png", title: "PNG" },
  { company: { supportedDocumentUploadTypes: ["audio/vnd.wave"] }, name: "a.wav" },
  { company: { maxDocumentUploadSizeInMb: "20" }, size: 50 * MEGABYTE },
  { company: {}, size: 50.01 * MEGABYTE, body: "50.01 MB" },
  { company: { maxDocumentUploadSizeInMb: 20 }, size: 21 * MEGABYTE, body: "21.00 MB" },
])("$name of $size bytes for $company", async ({ company: rules, name = "a.pdf", ...expected }) => {
  company = rules;
  const uploads = inject(UploadDocumentService).uploadDocuments(target, [
    file(name, expected.size),
  ]);
  // Either a request or a refusal ends the wait, whichever the row leads to.
  await vi.waitFor(() => expect(sent.length + error.mock.calls.length).toBe(1));
  const refusal = error.mock.calls[0]?.join(" ") ?? "";
  expect(refusal).toContain(expected.title ?? expected.body ?? "");
  expect(sent).toHaveLength(expected.title || expected.body ? 0 : 1);
  // An accepted file has to be answered, or the next line would wait forever. After a refusal
  // there is nothing to answer.
  sent[0]?.arrive();
  await uploads;
});

test("a folder that was dropped is refused before anything is sent", async () => {
  const folder = file("Photos");
  const arrayBuffer = async () => Promise.reject(new Error("This is a folder"));
  // As the size is 1, the service reads only the first byte through slice, so the failure has to
  // come from there.
  folder.slice = () => ({ arrayBuffer }) as unknown as Blob;
  // Without hideError a refused file is missing from the answer instead of being in it as failed.
  expect(await inject(UploadDocumentService).uploadDocuments(target, [folder])).toEqual([]);
  expect([error.mock.calls.length, sent.length]).toEqual([1, 0]);
});

test("files go one after the other; one that fails stops no other, and can be sent again", async () => {
  const arrived: string[] = [];
  const seen: FileUpload[] = [];
  const uploads = inject(UploadDocumentService).uploadDocuments(
    target,
    ["plan.pdf", "one.png", "two.png"].map((name) => file(name)),
    {
      onProgress: (upload) => seen.push(upload),
      onArrived: ({ galleryId }) => arrived.push(galleryId),
    },
  );
  await vi.waitFor(() => expect(seen).toHaveLength(3));
  // Pictures are sorted before documents, so the order is one.png, two.png, plan.pdf although
  // plan.pdf was chosen first.
  expect(sent.map(({ name }) => name)).toEqual(["one.png"]);
  expect(seen.map(({ state }) => state)).toEqual(["running", "waiting", "waiting"]);
  sent[0]!.arrive();
  await vi.waitFor(() => expect(sent).toHaveLength(2));
  sent[1]!.fail();
  await vi.waitFor(() => expect(sent).toHaveLength(3));
  sent[2]!.arrive();
  // The answer keeps the sorted order; the failure in the middle is a state and does not reject
  // the whole.
  expect((await uploads).map(({ state }) => state)).toEqual(["done", "failed", "done"]);
  expect(seen[2]!.document?.galleryId).toBe("plan.pdf");

  // The queue is empty by now, so the new try starts at once and its request is the fourth.
  seen[1]!.sendAgain!();
  expect(seen[1]!.isOnItsWay).toBe(true);
  await vi.waitFor(() => expect(sent).toHaveLength(4));
  sent[3]!.arrive();
  await vi.waitFor(() => expect(seen[1]!.document?.galleryId).toBe("two.png"));
  // The second picture comes last, as it arrived only with its second try.
  expect(arrived).toEqual(["one.png", "plan.pdf", "two.png"]);
});

test("a file whose answer got lost is there once after the next try, also beside older ones of its name", async () => {
  const there = (galleryId: string, filename: string, userId = "u1") =>
    ({
      galleryId,
      filename,
      userId,
      contentSize: 1,
      uploadAt: new Date().toISOString(),
    }) as DocumentMetadata;
  const older = there("older", "plan.pdf");
  // None of these is the lost file: the first was known before, the second is from another user,
  // the third has another name.
  const present = [older, there("hers", "plan.pdf", "u2"), there("other", "list.pdf")];
  provide(DocumentCacheService, { getDocumentsOfGroup: () => [older] });
  provide(DocumentDataService, { findGroupGalleryMetadata: async () => present });
  const group = { refType: "refTypeGroupMessage", refId: "g1" } as const;
  const uploads = inject(UploadDocumentService).uploadDocuments(group, [file("plan.pdf")]);
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  sent[0]!.fail();
  const [upload] = await uploads;

  upload!.sendAgain!();
  // Nothing new is in the group yet, so the second try has to send the file again.
  await vi.waitFor(() => expect(sent).toHaveLength(2));
  sent[1]!.fail();
  await vi.waitFor(() => expect(upload!.state).toBe("failed"));

  // The mock hands out this same array, so the next try finds the file as if the second request
  // had arrived and only its answer had failed.
  present.push(there("arrived", "plan.pdf"));
  upload!.sendAgain!();
  await vi.waitFor(() => expect(upload!.document?.galleryId).toBe("arrived"));
  // The third try took the document that was there and sent nothing.
  expect(sent).toHaveLength(2);
});

test("an upload names its document to whoever only waits for its end", async () => {
  // No callbacks are passed, so the document has to be on the upload before its promise resolves.
  const uploads = inject(UploadDocumentService).uploadDocuments(target, [file("plan.pdf")]);
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  sent[0]!.arrive();
  expect((await uploads)[0]!.document?.galleryId).toBe("plan.pdf");
});

test("what waits when its owner signs out is never sent", async () => {
  const service = inject(UploadDocumentService);
  const first = service.uploadDocuments(target, [file("one.png"), file("two.png")]);
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  // Jobs keep the number under which they were begun, here 1. Now that it differs, dropOthers
  // takes two.png out of the queue and ends it as failed, but leaves one.png at the head, whose
  // request is already out.
  user.signInNumber++;
  appEvents.emit("user:signout");
  user.signInNumber++;
  const next = service.uploadDocuments(target, [file("hers.png")]);
  // The queue is shared, so hers.png goes out only after this one has ended.
  sent[0]!.arrive();
  expect((await first).map(({ state }) => state)).toEqual(["done", "failed"]);
  await vi.waitFor(() => expect(sent.map(({ name }) => name)).toEqual(["one.png", "hers.png"]));
  sent[1]!.arrive();
  await next;
});

test("people are asked about documents, not about pictures and videos; who leaves sends nothing", async () => {
  const asked: (string | undefined)[] = [];
  provide(VlModalService, {
    showDocumentUploadDetails: async (wish) => {
      const { title, furtherDocumentsWillBeUploadedAfterThisOne: furtherFollow } = wish!;
      asked.push(`${title} ${furtherFollow}`);
      // Null is what the service takes for leaving the dialog: b.docx gets no upload, and the loop
      // goes on with the next file.
      return title === "b" ? null : { title: "New name", comment: "Read it" };
    },
  });
  const names = ["a.pdf", "b.docx", "c.mp4", "d.png"];
  const seen: FileUpload[] = [];
  // Not awaited, since no request is answered here and the uploads would never end.
  void inject(UploadDocumentService).uploadDocuments(
    target,
    names.map((name) => file(name)),
    { showDetails: true, onProgress: (upload) => seen.push(upload) },
  );
  await vi.waitFor(() => expect(seen).toHaveLength(3));
  // After a.pdf, b.docx still needs details, hence true. After b.docx only the video follows,
  // which needs none, hence false.
  expect(asked).toEqual(["a true", "b false"]);
  expect(seen.map((upload) => upload.file.name)).toEqual(["d.png", "New name.pdf", "c.mp4"]);
  // The title has become the file name, with the old extension, and is taken out of what is sent
  // along.
  expect(seen[1]!.meta).toEqual({ comment: "Read it" });
});
