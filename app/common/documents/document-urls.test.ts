/*
 * Checks the addresses that files are read from and uploaded to, and how an owner is found from a
 * file's keys. In the first table the test adds the document root to each address; in the second
 * each row brings its own root, since a picture for a group goes to a different one.
 */
import { expect, test } from "vitest";
import { BaseUrl } from "@/base/requests/base-url";
import { UserService } from "@/base/session/user.service";
import { provide } from "@/registry";
import { type DocumentKey, getRefId, type UploadTarget } from "./document-reference";
import { getDocumentUrl } from "./document-urls";
import { getUploadUrl } from "./upload-url";

/**
 * The three levels become the template, form and item of the address.
 */
const form = { type: "form", firstLevelKey: "t1", secondLevelKey: "f1", thirdLevelKey: "i1" };

// A small view adds the size, at the very end. "Article" shows that the kind is read in either
// case, and "../x" that a slash in an id is encoded, so the id stays one segment. The dispatch
// rows need no owner and get neither an ending nor "/public".
test.each([
  [{ type: "", groupId: "g1" }, "small", false, "group/g1/gallery/d1?size=410"],
  [{ type: "", groupId: "g1" }, "large", false, "group/g1/gallery/d1"],
  [{ type: "event", firstLevelKey: "g1" }, "poster", false, "group/g1/gallery/d1/event/poster"],
  [
    { type: "Article", channelId: "c1" },
    "stream",
    true,
    "channel/c1/article/gallery/d1/stream/public",
  ],
  [{ type: "task", taskId: "../x" }, "stream", false, "task/..%2Fx/gallery/d1/stream"],
  [form, "stream", false, "template/t1/form/f1/item/i1/gallery/d1/stream"],
  [{ type: "dispatch_mapping" }, "stream", true, "dispatch/document/d1"],
  [{ type: "dispatch_mapping" }, "small", false, "dispatch/document/d1?size=410"],
] as const)(
  "a file of %o, wanted as %s (public: %s), is read at %s",
  (owner, view, isPublic, url) => {
    const document = { galleryId: "d1", ...owner } as DocumentKey;
    expect(getDocumentUrl(document, view, isPublic)).toBe(BaseUrl.document + url);
  },
);

test("a file whose owner isn't known is an error that names its id, and nothing that people wrote", () => {
  // The filename is there so that the anchored pattern fails should it get into the message.
  const nobodys = { galleryId: "d1", type: "", filename: "payslip_10003.pdf" } as const;
  expect(() => getRefId(nobodys)).toThrow(/^DocumentCacheService: Unknown document d1$/);
});

test("a personal document belongs to its dispatch where its kind is not said", () => {
  // With no first level key and no group, channel or task, the second level decides.
  const document = { galleryId: "d1", type: "dispatch_mapping", secondLevelKey: "m1" } as const;
  expect(getRefId(document)).toBe("m1");
});

const FORM = { templateId: "t1", formId: "f1", itemId: "i1" };

// The user's id is part of the addresses for a group and for a template without a form; the
// visitor's upload ends in "/public".
test.each<[UploadTarget, isImage: boolean, signedIn: boolean, url: string]>([
  [
    { refType: "refTypeGroupMessage", refId: "g1" },
    true,
    true,
    `${BaseUrl.image}group/g1/gallery/user/me/multipart`,
  ],
  [
    { refType: "refTypeGroupMessage", refId: "g1" },
    false,
    true,
    `${BaseUrl.document}group/g1/message/gallery/user/me/multipart`,
  ],
  [{ refType: "refTypeTask", refId: "t1" }, true, true, `${BaseUrl.document}task/t1`],
  [
    { refType: "refTypeForm", refId: FORM },
    false,
    true,
    `${BaseUrl.document}template/t1/form/f1/item/i1/multipart`,
  ],
  [
    { refType: "refTypeForm", refId: { templateId: "t1", formId: "f1" } },
    false,
    false,
    `${BaseUrl.document}template/t1/form/f1/multipart/public`,
  ],
  [
    { refType: "refTypeForm", refId: { templateId: "t1" } },
    false,
    true,
    `${BaseUrl.document}template/t1/user/me/multipart`,
  ],
])("to %o (picture: %s, signed in: %s) a new file goes to %s", (target, isImage, signedIn, url) => {
  provide(UserService, { getUserId: () => "me", signedIn: () => signedIn });
  expect(getUploadUrl(target, isImage)).toBe(url);
});
