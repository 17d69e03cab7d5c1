import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { inject } from "@/registry";
import type { Article } from "./article";
import { type ChannelWrapper, isChannelEditor } from "./channel-wrapper";

export function mayCreateChannels(): boolean {
  const user = inject(UserService);
  const { createChannelSuperiorEnabled } = inject(TenantConfigurationService).getTenantProperties();
  return user.hasRoleAdmin() || Boolean(createChannelSuperiorEnabled && user.hasRoleSuperior());
}

/** Whoever may change the channel, and say which of its posts matter most. */
export function mayManageChannel(wrapper?: ChannelWrapper): boolean {
  return Boolean(wrapper?.isCurrentUserChannelOwner) || inject(UserService).hasRoleAdmin();
}

/** Where everybody may post, everybody looks after their own posts. */
export function mayEditArticle({ authorUserId }: Article, wrapper?: ChannelWrapper): boolean {
  const isOwn = authorUserId === inject(UserService).getUserId();
  return isChannelEditor(wrapper) || (isOwn && wrapper?.channelType === "channel_for_everyone");
}
