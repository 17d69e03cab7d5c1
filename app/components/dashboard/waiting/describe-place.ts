/*
 * Names the place of a document in one line of text, a group going before a channel. A group id
 * that finds no group falls through to the channel, and where neither is found the answer is
 * undefined.
 */
import { t } from "@/base/language/texts";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import type { DocumentMetadata } from "@/common/documents/document";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { inject } from "@/registry";

/** "In group Shipping Hamburg" */
export function describePlace({ groupId, channelId }: DocumentMetadata): string | undefined {
  const group = groupId && inject(GroupCacheService).getGroupWrapper(groupId);
  if (group) {
    const label = group.group.rapid ? "documents.label.in_rapid_group" : "documents.label.in_group";
    return `${t(label)} ${group.displayName}`;
  }
  const channel = channelId && inject(ChannelCacheService).getChannelWrapper(channelId);
  return channel ? `${t("documents.label.in_channel")} ${channel.name}` : undefined;
}
