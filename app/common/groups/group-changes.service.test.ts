/*
 * Checks which requests group changes send, what the person is told and what the cache is asked to
 * do. The fakes of the cache and the notifications write into `done` in the order of their calls,
 * so one list shows both what happened and what came first. `beforeEach` sets the shared state
 * anew, and each test adds the data service and whatever else it needs. That comes before the
 * first inject of `GroupChangesService`, which takes its data service, cache and notifications
 * into fields when it is constructed.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { UploadService } from "@/common/files/upload.service";
import { ImageUrlService } from "@/common/images/image-url.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import type { Group, NewGroup } from "./group";
import { GroupCacheService } from "./group-cache.service";
import { GroupChangesService } from "./group-changes.service";
import { GroupDataService } from "./group-data.service";
import type { GroupWrapper } from "./group-wrapper";

const members = (...userIds: string[]) => ({ userIds, userGroupIds: [] });
/**
 * Ids always start at u0, so two such lists overlap: the shorter one is contained in the longer
 * one.
 */
const many = (count: number) => members(...Array.from({ length: count }, (_, id) => `u${id}`));
const failure = (status: number) =>
  new RequestFailure(status, undefined, {}, { method: "PUT", url: "" });
const GROUP = { id: "g1", name: "Drivers", favorite: false, ownerRestriction: members("me") };

/** What the cache was told, and the person. */
let done: string[];
/**
 * The one wrapper that the fake cache answers for whatever id it is asked.
 */
let cached: GroupWrapper;
let isAdmin: boolean;

beforeEach(() => {
  done = [];
  isAdmin = false;
  // A copy of the group, because the favourite test changes a field of it and `GROUP` is shared by
  // all tests.
  cached = { group: { ...GROUP } } as unknown as GroupWrapper;
  const note = (what: string) => () => void done.push(what);
  provide(UserService, { getUserId: () => "me", hasRoleAdmin: () => isAdmin });
  provide(GroupCacheService, {
    existsCachedGroup: () => true,
    getGroupWrapper: () => cached,
    getGroupWrappers: () => [],
    getOrLoadGroupWrapper: async () => cached,
    remove: note("removed"),
    reload: note("reloaded"),
    // Puts the new group into the same wrapper, as tests compare by identity and read the result
    // from `cached`.
    take: (group) => Object.assign(cached, { group }),
    // The name marks a wrapper that was only wrapped and never taken into the cache.
    wrap: async (group) => ({ group, displayName: "not kept" }) as GroupWrapper,
  });
  provide(NotificationFactory, {
    showWithSpinner: () => undefined,
    hide: () => undefined,
    // Notes the last part of the title's key, such as `user_blocked` of
    // `group.notification.title.user_blocked`. This needs `t` to answer something that still ends
    // with the key.
    error: async (_body, title) => void done.push(String(title).split(".").at(-1)!),
    unexpectedError: async () => void done.push("unexpected error"),
  });
});

// The limit is 500 and is itself allowed: 250 + 250 passes, 300 + 201 = 501 does not. People who
// are both readers and authors are expected to count twice here, since u0 to u200 stand in both
// lists.
test.each([
  { readers: 300, authors: 201, says: ["create_group_with_too_many_members"] },
  { readers: 250, authors: 250, says: [] },
])("a group of $readers readers and $authors authors says $says", async (given) => {
  const create = vi.fn(async () => GROUP as unknown as Group);
  provide(GroupDataService, { create });
  const group = {
    ...{ name: "All", rapid: false, ownerRestriction: members() },
    ...{ readerRestriction: many(given.readers), authorRestriction: many(given.authors) },
  };
  await inject(GroupChangesService)
    .create(group)
    .catch(() => undefined);
  expect(done).toEqual(given.says);
  // The count is checked before anything is sent, so a group that is too large makes no request.
  expect(create).toHaveBeenCalledTimes(given.says.length ? 0 : 1);
});

// A 412 means a block only for a chat with exactly one other person. Who has blocked whom comes
// from the refreshed profile; any other status gets the general text.
test.each([
  { status: 412, isBlockedByMe: true, says: "user_blocked_by_me" },
  { status: 412, isBlockedByMe: false, says: "user_blocked" },
  { status: 500, isBlockedByMe: false, says: "create_group_error" },
])("a chat that is refused with $status says $says", async ({ status, isBlockedByMe, says }) => {
  provide(GroupDataService, { create: () => Promise.reject(failure(status)) });
  provide(UserCacheService, {
    refreshUser: async () => ({ smallProfile: { isBlockedByMe } }) as UserWrapper,
  });
  const chats = inject(GroupChangesService);
  await expect(chats.startDirectMessage(["Ann"])).rejects.toThrow();
  // Rejects before a request is made and without a notification, so `done` still holds only the
  // text of the first chat.
  await expect(chats.startDirectMessage(["me"])).rejects.toThrow("himself");
  expect(done).toEqual([says]);
});

test("a new group whose picture has not arrived is there without it", async () => {
  const update = vi.fn(async () => GROUP as unknown as Group);
  provide(GroupDataService, { create: async () => GROUP as unknown as Group, update });
  let isUploaded = false;
  provide(ImageUrlService, { groupUpload: (id) => id });
  // Reads the variable at each call, so the same fake fails first and succeeds later.
  provide(UploadService, { uploadImage: async () => isUploaded });
  const create = () => inject(GroupChangesService).create(GROUP as NewGroup & object, new Blob());
  expect(await create()).toBe(cached);
  expect(update).not.toHaveBeenCalled();
  isUploaded = true;
  await create();
  expect(update).toHaveBeenCalledWith("g1", expect.objectContaining({ name: "Drivers" }), true);
});

test("a chat becomes a group together with its picture, or stays a chat", async () => {
  const convertChatIntoGroup = vi.fn(async () => ({}));
  // Answers with what was sent, so the wrapper at the end shows the name and options of the
  // update.
  const update = vi.fn(async (_id: string, changes: object) => ({ ...GROUP, ...changes }) as never);
  provide(GroupDataService, { convertChatIntoGroup, update });
  provide(ImageUrlService, { groupUpload: (id) => id });
  const uploadImage = vi.fn().mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  provide(UploadService, { uploadImage });
  const convert = () =>
    inject(GroupChangesService).convertChatIntoGroup("g1", "Drivers", "3", new Blob());
  // The picture is uploaded first. When that fails, the conversion is never requested and the chat
  // stays as it was.
  await expect(convert()).rejects.toThrow();
  expect(convertChatIntoGroup).not.toHaveBeenCalled();
  const options = expect.objectContaining({ color: "3" });
  expect((await convert()).group).toMatchObject({ name: "Drivers", options });
  // Only then others see that there is a picture.
  expect(update).toHaveBeenCalledExactlyOnceWith("g1", expect.objectContaining({ options }), true);
});

test("a managed group that an administrator creates is not one of his own", async () => {
  isAdmin = true;
  provide(GroupDataService, { create: async (group) => ({ ...group, id: "new" }) as Group });
  // A managed group that the cache doesn't know is wrapped instead of taken, so it doesn't turn up
  // among the administrator's own groups.
  inject(GroupCacheService).existsCachedGroup = () => false;
  const created = await inject(GroupChangesService).create({ ...GROUP, managed: true } as never);
  expect(created.displayName).toBe("not kept");
});

test("a group is changed as it is by now, also by administrators who are no members, or not at all", async () => {
  const present = { ...GROUP, name: "Drivers of the north" } as unknown as Group;
  // Only the first load succeeds. The administrator's change would fail, too, if it used `load`
  // and not the list of the admin realm.
  const load = vi.fn().mockRejectedValue(failure(500)).mockResolvedValueOnce(present);
  const update = vi.fn(async () => present);
  provide(GroupDataService, {
    ...{ load, update, updateManagedGroup: update },
    loadGroupsForAdminRealm: async () => [present],
  });
  const change = (managed: boolean) =>
    inject(GroupChangesService).update(
      { ...cached.group, managed },
      async (load) => (await load())!,
    );
  await change(false);
  await expect(change(false)).rejects.toThrow();
  expect(done).toEqual(["update_group_error"]);
  isAdmin = true;
  await change(true);
  const sent = ["g1", expect.objectContaining({ name: present.name }), false];
  // Three changes but two requests: the one whose load failed sent nothing. Both carry the loaded
  // name, not the older "Drivers" of the cached group.
  expect(update.mock.calls).toEqual([sent, sent]);
});

test("a favourite shows at once, and no longer when it could not be saved", async () => {
  // Set as soon as the request begins. The request therefore has to start in the same turn as the
  // click; otherwise the refusal below would reach nobody and `marking` would never settle.
  let refuse = (_: unknown) => {};
  const markGroupAsFavorite = () => new Promise<Group>((_, reject) => (refuse = reject));
  provide(GroupDataService, { markGroupAsFavorite });
  const marking = inject(GroupChangesService).markGroupAsFavorite(cached);
  expect(cached.group.favorite).toBe(true);
  refuse(failure(500));
  await marking;
  expect([cached.group.favorite, done]).toEqual([false, ["unexpected error"]]);
});

test("who leaves a group stays in it where a user group says so", async () => {
  let currentUserInGroup = true;
  provide(GroupDataService, { removeMember: async () => ({ currentUserInGroup }) });
  provide(VlPopupService, { alert: (() => void done.push("told")) as never });
  const leave = () => inject(GroupChangesService).leaveGroup(cached);
  // The elements are evaluated from left to right, so `done` is read after leaving has finished.
  expect([await leave(), done]).toEqual([false, ["told"]]);
  currentUserInGroup = false;
  expect([await leave(), done]).toEqual([true, ["told", "removed"]]);
});

test("a group that could not be deleted stays", async () => {
  const trashGroup = vi.fn().mockRejectedValueOnce(failure(500)).mockResolvedValueOnce({});
  provide(GroupDataService, { trashGroup });
  const groups = inject(GroupChangesService);
  await expect(groups.trashGroup(cached)).rejects.toThrow();
  // The list is loaded again after a failure as well, but the group is removed only after a
  // success.
  expect(done).toEqual(["reloaded"]);
  await groups.trashGroup(cached);
  expect(done).toEqual(["reloaded", "removed", "reloaded"]);
});
