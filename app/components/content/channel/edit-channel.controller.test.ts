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
const created = {} as ChannelWrapper;
const createChannel = vi.fn(async () => created);
const updateChannel = vi.fn(async () => undefined);
const alert = vi.fn();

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
  vi.clearAllMocks();
  provide(UserService, { getUserId: () => "me" });
  provide(UserDataService, { loadUserVisibility: async () => [] });
  provide(UserCacheService, { takeAll: async () => [] });
  provide(VlPopupService, { alert });
  provide(PermissionService, { showReallySaveDialogWithRestrictionWarning: async () => true });
  provide(ChannelChangesService, { createChannel, updateChannel });
});

test("a new channel belongs to who makes it, and its maker gets it", async () => {
  const vm = new EditChannelController({}, closed);
  await vm.save();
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
  expect(createChannel).toHaveBeenCalledExactlyOnceWith(channel, {});
  expect(closed).toHaveBeenCalledExactlyOnceWith(created);
});

test("only changes are sent, and what others have changed meanwhile stays", async () => {
  const channel = structuredClone(record);
  const channelWrapper = { channel, channelIconImageUrl: "icon" } as ChannelWrapper;
  const untouched = new EditChannelController({ channelWrapper }, closed);
  await untouched.save();
  expect(updateChannel).not.toHaveBeenCalled();
  expect(closed).toHaveBeenCalledExactlyOnceWith();

  const vm = new EditChannelController({ channelWrapper }, closed);
  vm.icon.remove();
  vm.postDefaults.sendNotificationEmail = true;
  channel.position = 1;
  await vm.save();
  expect(updateChannel).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({
      id: "c1",
      parentId: "c0",
      position: 1,
      articleNotificationTypes: ["PUSH", "EMAIL"],
    }),
    { icon: null, hero: undefined },
  );
});

test("a language without a name keeps the channel from being saved", async () => {
  const vm = new EditChannelController({}, closed);
  vm.draft.names.en = "Night shift";
  vm.settings.addLanguage("de");
  await vm.save();
  expect(alert).toHaveBeenCalledOnce();
  expect(createChannel).not.toHaveBeenCalled();
});
