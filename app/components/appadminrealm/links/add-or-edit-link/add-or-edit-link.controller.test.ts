/*
 * Drives the link dialog's controller with mocked services and looks at what would reach the link
 * cache. A test builds a controller from a stored link or from the kind of a new one, changes its
 * draft or target, and in most cases saves and reads the calls of `createLink` or `updateLink`.
 * `present` is shared by the tests: it is the record the cache answers with when a save loads the
 * link again, so it has to be set before an existing link is saved.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { HttpClient } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { LinkCacheService } from "@/common/links/link-cache.service";
import type { LinkRecord } from "@/common/links/link-record";
import { PermissionService } from "@/common/security/permission.service";
import { provide } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { AddOrEditLinkController } from "./add-or-edit-link.controller";

vi.mock("@/common/users/user-visibility", () => ({ loadUserVisibility: async () => [] }));

const createLink = vi.fn(async () => {});
const updateLink = vi.fn(async () => {});
const alert = vi.fn(async () => {});
const closed = vi.fn();
let present: LinkRecord;

const link = (more: Partial<LinkRecord> = {}): LinkRecord => ({
  id: "l1",
  position: 3,
  names: { en: "Tides" },
  urls: { en: "https://tides.example" },
  imageBase64: "data:own",
  activeInInternalArea: true,
  readerRestriction: { userIds: ["a"], userGroupIds: ["g"] },
  ...more,
});

// The controller injects its cache in a field initialiser, so the services must be provided before
// it is constructed. `present` isn't reset here.
beforeEach(() => {
  vi.clearAllMocks();
  provide(UserService, { getUserId: () => "me" });
  provide(PermissionService, { showReallySaveDialogWithRestrictionWarning: async () => true });
  provide(VlPopupService, { alert: alert as never });
  // The "picture" that comes back is just the text of the address that was asked for, so a test
  // can tell from the picture which one was loaded.
  provide(HttpClient, { get: (async (address: string) => new Blob([address])) as never });
  provide(LinkCacheService, { createLink, updateLink, loadPresent: async () => present });
});

/**
 * Turns the part of the data URL behind the comma back into the requested address.
 */
const imageOf = (vm: AddOrEditLinkController) => vm.image && atob(vm.image.split(",")[1]!);

test.each([
  { target: "https://a.example/b?c=d", plain: true, embedded: true },
  { target: "mailto:help@a.example", plain: true, embedded: false },
  { target: "javascript:alert(1)", plain: false, embedded: false },
  { target: "javascript:alert(1)//.pdf", plain: false, embedded: false },
  { target: "data:text/html,<script>alert(1)</script>", plain: false, embedded: false },
  { target: "www.a.example", plain: false, embedded: false },
  { target: " ", plain: false, embedded: false },
])("a link to $target is saved or not", async ({ target, ...expected }) => {
  // The same target is tried as a plain link and as one shown within the app: a mail address
  // passes as the first and fails as the second.
  for (const embedded of [false, true]) {
    // Both rounds run in one test, so `beforeEach` doesn't clear the calls between them.
    updateLink.mockClear();
    present = link();
    const vm = new AddOrEditLinkController({ link: present }, closed);
    vm.draft.embedded = embedded;
    vm.target = target;
    await vm.save();
    expect(updateLink).toHaveBeenCalledTimes(expected[embedded ? "embedded" : "plain"] ? 1 : 0);
    // A refused save has to come with a message, and an accepted one without.
    expect(Boolean(vm.mistake)).toBe(!expected[embedded ? "embedded" : "plain"]);
  }
});

test("a language without its address keeps the link from being saved, and shows", async () => {
  // German has a name but no address. English, the language on show, is complete, so the save gets
  // as far as looking at the others.
  present = link({ names: { en: "Tides", de: "Gezeiten" } });
  const vm = new AddOrEditLinkController({ link: present }, closed);
  await vm.save();
  expect([updateLink.mock.calls.length, alert.mock.calls.length]).toEqual([0, 1]);
  expect(vm.edited.languages.current).toBe("de");
});

test("a feed is edited by its name, and what others have changed meanwhile stays", async () => {
  present = link({ embedded: true, urls: { en: "vlJuicerPrefix/harbour" }, iosOnly: true });
  const vm = new AddOrEditLinkController({ link: present }, closed);
  expect([vm.isFeed, vm.target, vm.isForSomeDevices]).toEqual([true, "harbour", true]);
  // This happens after the controller has copied the link: the new position and the German name
  // are unknown to its draft and must survive the save.
  present = { ...present, position: 1, names: { en: "Tides", de: "Gezeiten" } };
  vm.showOnAllDevices();
  vm.target = "port";
  await vm.save();
  // The expected record is the present one with just the two edits: the feed's address has its
  // prefix again, and the device flag is gone, not false.
  const saved = { ...present, urls: { en: "vlJuicerPrefix/port" } };
  delete saved.iosOnly;
  expect(updateLink).toHaveBeenCalledExactlyOnceWith(saved);
});

test("a new link of a network shows its picture, and closes without a question", async () => {
  const vm = new AddOrEditLinkController({ embedSocialLink: "twitter-x" }, closed);
  await vi.waitFor(() => expect(imageOf(vm)).toContain("socialmedia/x.png"));
  // The picture that was loaded on its own is not part of the draft, so it doesn't count as a
  // change.
  expect([vm.hasUnsavedChanges(), vm.draft.embedded]).toEqual([false, true]);
  vm.draft.names.en = "We";
  vm.target = "https://x.example/we";
  await vm.save();
  expect(createLink).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ embedded: true, imageBase64: vm.image }),
  );
});

test.each([
  ["https://www.facebook.example/we", "facebook"],
  ["https://de.xing.example/we", "xing"],
  ["https://x.example/we", "x"],
  ["https://help.example/manual-2.x.html", undefined],
  ["https://max.example/we", undefined],
])("%s brings the picture of %s", async (target, name) => {
  const vm = new AddOrEditLinkController({ link: link() }, closed);
  vm.target = target;
  // When no picture is expected there is no change to wait for, so this leaves time for a wrong
  // one to arrive.
  await new Promise((resolve) => setTimeout(resolve, 5));
  if (name) await vi.waitFor(() => expect(imageOf(vm)).toContain(`socialmedia/${name}.png`));
  else expect(vm.image).toBe("data:own");
});
