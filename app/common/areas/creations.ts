import { mdiChatPlusOutline, mdiPencilOutline, mdiPlaylistPlus } from "@quasar/extras/mdi-v7";
import type { TextKey } from "@/base/language/texts";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import { createPostWithDialog } from "@/common/channels/write-article";
import { GroupMemberService } from "@/common/groups/group-member.service";
import { mayCreateChats } from "@/common/groups/group-rights";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";

/** Something new that people begin from every page. */
interface Creation {
  /** What the button in the masthead says. */
  name: TextKey;
  /** Where it stands among others. */
  shortName: TextKey;
  icon: string;
  begin: () => unknown;
  isOffered: () => boolean;
}

const CREATIONS: Creation[] = [
  {
    name: "common.label.start_chat",
    shortName: "common.label.chat",
    icon: mdiChatPlusOutline,
    begin: () => inject(GroupMemberService).selectMembersAndStartDirectMessage(),
    isOffered: mayCreateChats,
  },
  {
    name: "common.label.create_task",
    shortName: "common.label.task",
    icon: mdiPlaylistPlus,
    begin: () => inject(VlModalService).showEditTask({ showJumpToTasksLink: true }),
    isOffered: () => Boolean(inject(TenantConfigurationService).getTenantProperties().taskEnabled),
  },
  {
    name: "common.label.create_new_post",
    shortName: "common.label.post",
    icon: mdiPencilOutline,
    begin: createPostWithDialog,
    isOffered: () =>
      inject(ChannelCacheService).currentUserMayCreatePostOrArticleInAtLeastOneChannel(),
  },
];

export const offeredCreations = () => CREATIONS.filter(({ isOffered }) => isOffered());
