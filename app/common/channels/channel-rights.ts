import { UserService } from "@/base/session/user.service";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { inject } from "@/registry";
import type { Article } from "./article";
import { type ChannelWrapper, isChannelEditor } from "./channel-wrapper";

export const mayCreateChannels = () =>
  inject(AppSystemService).mayManage("createChannelSuperiorEnabled");

/** Whoever may change the channel, and say which of its posts matter most. */
export function mayManageChannel(wrapper?: ChannelWrapper): boolean {
  return Boolean(wrapper?.isCurrentUserChannelOwner) || inject(UserService).hasRoleAdmin();
}

/** Where everybody may post, everybody looks after their own posts. */
export function mayEditArticle({ authorUserId }: Article, wrapper?: ChannelWrapper): boolean {
  const isOwn = authorUserId === inject(UserService).getUserId();
  return isChannelEditor(wrapper) || (isOwn && wrapper?.channelType === "channel_for_everyone");
}
