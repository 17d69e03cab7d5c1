import type { Markup } from "@/base/language/markup";
import { t, type TextKey, tMarkup } from "@/base/language/texts";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { BadgeHistoryEntry } from "@/common/badges/badge";
import type { ArticleInfo } from "@/common/channels/article";
import { getArticleDisplayName } from "@/common/channels/article-text";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import { FORM_ICONS } from "@/common/forms/form-icons";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { HiddenChatsService } from "@/common/groups/hidden-chats.service";
import { inject } from "@/registry";
import type { CauseWords } from "./cause-words";
import { MARKED_AS_UNREAD, NOTIFICATION_KINDS, type NotificationType } from "./notification-kinds";

/** Something that has happened or, without a time, that the person wants to come back to. */
export interface Notification extends Pick<
  BadgeHistoryEntry,
  "topType" | "topId" | "parentId" | "payload" | "seen"
> {
  type: NotificationType;
  id?: string;
  createdAt?: string;
  originatorUserId?: string;
}

interface NotificationWords {
  icon: string;
  text?: Markup;
  /** What somebody has written, after the text. */
  reminder?: string;
  /** Who has caused it, where that is to be shown. */
  userId?: string;
}

/** What posts are called, by their ids; a text in place of those without a name. */
export interface ArticleNames {
  infos: Record<string, ArticleInfo>;
  otherwise: string;
}

export function describeNotification(
  notification: Notification,
  { infos, otherwise }: ArticleNames,
  cause?: CauseWords,
): NotificationWords {
  const { type, topType, topId, payload, originatorUserId } = notification;
  const group = topType === "group" ? inject(HiddenChatsService).findGroup(topId) : undefined;
  const channel =
    topType === "channel" ? inject(ChannelCacheService).getChannelWrapper(topId) : undefined;
  const article = infos[articleIdOf(notification) ?? ""];
  const hideUser =
    !originatorUserId ||
    originatorUserId === "unknown" ||
    topType === "dispatch" ||
    type === "taskReminder" ||
    type === MARKED_AS_UNREAD ||
    (type === "articlePublished" && !article?.showAuthorEnabled);
  // A newer back end may know more kinds.
  const { icon = "", text } = NOTIFICATION_KINDS[type] ?? {};
  const ending =
    typeof text === "function"
      ? text({
          hideUser,
          formType: cause?.formType,
          isRapidGroup: group?.group.rapid,
          isOneToOne: group?.rapidGroupMemberCount === 2,
        })
      : text;
  const key = ending && (`mynotifications.label.notification_description.${ending}` as TextKey);
  const groupName = topType === "group" ? nameOfGroup(topId, group) : undefined;
  const parameters = {
    groupName,
    place: group?.group.rapid
      ? tMarkup("mynotifications.label.notification_description.place_in_chat")
      : tMarkup("mynotifications.label.notification_description.place_in_group", {
          groupName,
        }),
    channelName: channel?.name ?? t("mynotifications.label.does_not_exist_anymore"),
    articleName: article ? getArticleDisplayName(article) : otherwise,
    reaction: payload?.type,
    ...cause,
  };
  return {
    icon: cause?.formType ? FORM_ICONS[cause.formType] : icon,
    text: key && tMarkup(key, parameters),
    reminder: cause?.reminder,
    userId: hideUser ? undefined : originatorUserId,
  };
}

/** Without a group, its name is on the way, or there is none any more. */
function nameOfGroup(groupId: string, group?: GroupWrapper): string {
  const { groupEnabled, rapidGroupEnabled } = inject(
    TenantConfigurationService,
  ).getTenantProperties();
  if (group && (group.group.rapid ? rapidGroupEnabled : groupEnabled)) return group.displayName;
  const isGone = group || inject(HiddenChatsService).isGone(groupId);
  return t(isGone ? "mynotifications.label.does_not_exist_anymore" : "common.text.loading");
}

/** Of the post that a notification is about. */
export function articleIdOf({ type, topType, id, parentId }: Notification): string | undefined {
  if (topType !== "channel") return undefined;
  return type === "articlePublished" ? id : parentId;
}
