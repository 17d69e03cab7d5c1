import type { LanguageContainer } from "@/base/language/vl-language.service";
import type { Restriction } from "@/common/users/restriction";
import type { Article, ArticleComment, NotificationType } from "./article";

type Id = string;

/** A channel as the back end knows and sends one. */
export interface Channel {
  id: Id;
  names: LanguageContainer;
  /** Rich text. */
  descriptions: LanguageContainer;
  shortDescriptions?: LanguageContainer;
  /** From 1, among the channels beside it. */
  position: number;
  /** The channel above it. There is one level of them. */
  parentId?: Id;
  /** Others stand below it. */
  parent?: boolean;
  /** For the signed-in person. */
  favorite?: boolean;
  lastModified: string;
  /** Every reader may post. */
  articleCreateForEveryoneEnabled: boolean;
  /** Its posts are information that stays, in an order set by hand. */
  staticContentEnabled: boolean;
  readerRestriction: Restriction;
  /** Those who may write posts, too. */
  authorRestriction: Restriction;
  /** Those who may do everything. */
  ownerRestriction: Restriction;
  /** What new posts begin with. */
  articleNotificationTypes: NotificationType[];
  articleCommentAllowed: boolean;
  articleReactionAllowed: boolean;
  articleShowAuthorEnabled: boolean;
  options?: ChannelOptions;
  /** Missing where it has no such picture. */
  imageIconUpdatedAt?: string;
  imageHeroUpdatedAt?: string;
}

interface ChannelOptions {
  /** The number of one of the company's colours; "-1" is none of them. */
  color?: string;
  /** Its posts are in no list of all channels. */
  dashboardDisabled?: boolean;
  onlyCreatorSeesDraft?: boolean;
}

export type ChannelType = "news_channel" | "channel_for_everyone" | "static_content";

/** It stands behind those that are there. */
export type NewChannel = Omit<Channel, "id" | "lastModified" | "position"> & { position?: number };

/** By the id of the channel. The first that is there counts. */
export type LatestChannelEntries = Record<
  Id,
  { article?: Article; comment?: ArticleComment; reaction?: { userId: Id } }
>;

export function channelTypeOf(
  channel: Pick<Channel, "articleCreateForEveryoneEnabled" | "staticContentEnabled">,
): ChannelType {
  if (channel.articleCreateForEveryoneEnabled) return "channel_for_everyone";
  return channel.staticContentEnabled ? "static_content" : "news_channel";
}

export function setChannelType(type: ChannelType, channel: Channel | NewChannel): void {
  channel.articleCreateForEveryoneEnabled = type === "channel_for_everyone";
  channel.staticContentEnabled = type === "static_content";
}
