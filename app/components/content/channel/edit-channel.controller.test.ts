/*
 * Runs EditChannelController without a view. The services it injects are provided as mocks, so the
 * tests look at what reaches ChannelChangesService and the closing callback. They cover creating a
 * channel, laying changes over a record that others have changed meanwhile, a conflicting rename,
 * and a language that lacks a name.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { UserService } from "@/base/session/user.service";
import type { Channel } from "@/common/channels/channel";
import { ChannelChangesService } from "@/common/channels/channel-changes.service";
import type { ChannelWrapper } from "@/common/channels/channel-wrapper";
import { PermissionService } from "@/common/security/permission.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { UserDataService } from "@/common/users/user-data.service";
import { provide } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { EditChannelController } from "./edit-channel.controller";

const closed = vi.fn();
/**
 * save() passes on what createChannel resolves to without reading it, so an empty object is
 * enough.
 */
const created = {} as ChannelWrapper;
const createChannel = vi.fn(async () => created);
const updateChannel = vi.fn(async () => undefined);
const alert = vi.fn();
const confirm = vi.fn();

/**
 * Tests work on a structuredClone of it, because they write to the channel to play somebody else's
 * change.
 */
const record: Channel = {
  id: "c1",
  names: { en: "Yard" },
  descriptions: { en: "<p>Gate 2</p>" },
  position: 3,
  parentId: "c0",
  lastModified: "2026-12-01T08:00:00Z",
  articleCreateForEveryoneEnabled: false,
  staticContentEnabled: false,
  readerRestriction: { userIds: [], userGroupIds: ["ug1"] },
  authorRestriction: { userIds: [], userGroupIds: [] },
  ownerRestriction: { userIds: ["me"], userGroupIds: [] },
  articleNotificationTypes: ["PUSH"],
  articleCommentAllowed: true,
  articleReactionAllowed: true,
  articleShowAuthorEnabled: true,
  imageIconUpdatedAt: "2026-12-01T08:00:00Z",
};

beforeEach(() => {
  // The mocks outlive a single test: their calls are forgotten here, while createChannel and
  // updateChannel keep their implementations.
  vi.clearAllMocks();
  confirm.mockResolvedValue(true);
  provide(UserService, { getUserId: () => "me" });
  provide(UserDataService, { loadUserVisibility: async () => [] });
  provide(UserCacheService, { takeAll: async () => [] });
  provide(VlPopupService, { alert, confirm });
  provide(PermissionService, { showReallySaveDialogWithRestrictionWarning: async () => true });
  // Gives back the very object in the wrapper. A test can therefore change that object after the
  // controller has taken its copy, and save() will find the change as the present state.
  const loadPresent = async ({ channel }: ChannelWrapper) => channel;
  provide(ChannelChangesService, { createChannel, updateChannel, loadPresent });
});

test("a new channel belongs to who makes it, and its maker gets it", async () => {
  const vm = new EditChannelController({}, closed);
  await vm.save();
  // The only name is still empty, so save() ends at mayBeSaved().
  expect(createChannel).not.toHaveBeenCalled();
  vm.draft.names.en = "Night shift";
  vm.type = "static_content";
  await vm.save();
  const channel = expect.objectContaining({
    names: { en: "Night shift" },
    staticContentEnabled: true,
    articleNotificationTypes: ["PUSH"],
    ownerRestriction: { userIds: ["me"], userGroupIds: [] },
  });
  // Untouched pictures give undefined for icon and hero, which this matcher treats like missing
  // keys.
  expect(createChannel).toHaveBeenCalledExactlyOnceWith(channel, {});
  expect(closed).toHaveBeenCalledExactlyOnceWith(created);
});

test("only changes are sent, and what others have changed meanwhile stays", async () => {
  const channel = structuredClone(record);
  const channelWrapper = { channel, channelIconImageUrl: "icon" } as ChannelWrapper;
  const untouched = new EditChannelController({ channelWrapper }, closed);
  await untouched.save();
  expect(updateChannel).not.toHaveBeenCalled();
  // No argument at all, as opposed to "saved": nothing was sent.
  expect(closed).toHaveBeenCalledExactlyOnceWith();

  const vm = new EditChannelController({ channelWrapper }, closed);
  vm.icon.remove();
  vm.postDefaults = { ...vm.postDefaults, sendNotificationEmail: true };
  vm.draft.names.de = "Hof";
  // Neither field was touched in the dialog, so both must arrive as they are now: position 1
  // instead of 3, and Gate 3 instead of Gate 2.
  Object.assign(channel, { position: 1, descriptions: { en: "<p>Gate 3</p>" } });
  await vm.save();
  expect(updateChannel).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({
      id: "c1",
      parentId: "c0",
      position: 1,
      names: { en: "Yard", de: "Hof" },
      descriptions: { en: "<p>Gate 3</p>" },
      articleNotificationTypes: ["PUSH", "EMAIL"],
    }),
    { icon: null, hero: undefined },
  );
});

test("who renames a channel that somebody else has renamed is asked", async () => {
  const channel = structuredClone(record);
  const vm = new EditChannelController({ channelWrapper: { channel } as ChannelWrapper }, closed);
  vm.draft.names.en = "Gates";
  // Both sides have now changed the same name, "Yard": here to "Gates", there to "Night yard".
  channel.names.en = "Night yard";
  // Holds for one question only; the second save() meets the yes from beforeEach.
  confirm.mockResolvedValueOnce(false);
  await vm.save();
  expect(updateChannel).not.toHaveBeenCalled();
  await vm.save();
  expect(updateChannel).toHaveBeenCalledOnce();
});

test("a language without a name keeps the channel from being saved", async () => {
  const vm = new EditChannelController({}, closed);
  vm.draft.names.en = "Night shift";
  // Adds German beside the named English, but gives it no name.
  vm.edited.languages.add("de");
  await vm.save();
  expect(alert).toHaveBeenCalledOnce();
  expect(createChannel).not.toHaveBeenCalled();
});
