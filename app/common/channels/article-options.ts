/*
 * Translates between the switches of an editor and the fields in which posts and channels keep the
 * same settings. Reading gives a new set of switches, and writing puts them back into the object
 * that was passed in. Posts and channels name their fields differently, so there is a pair of
 * functions for either, and both pairs share the conversion of notification types.
 */
import type { TextKey } from "@/base/language/texts";
import type { Article, ArticleToSave, NotificationType } from "./article";
import type { Channel, NewChannel } from "./channel";

/** What an editor offers to switch on and off. */
export interface ArticleOptions {
  commentingAllowed: boolean;
  reactingAllowed: boolean;
  showAuthorEnabled: boolean;
  onlyCreatorSeesDraft: boolean;
  sendNotificationPush: boolean;
  sendNotificationEmail: boolean;
  /** Only of posts. */
  highlightEnabled?: boolean;
  importantEnabled?: boolean;
}

/**
 * The record demands a text even for the optional switches, so a new option without one does not
 * compile.
 */
export const OPTION_TEXTS: Record<keyof ArticleOptions, TextKey> = {
  commentingAllowed: "channel.label.commenting_allowed",
  reactingAllowed: "channel.label.reacting_allowed",
  showAuthorEnabled: "channel.label.show_author",
  onlyCreatorSeesDraft: "channel.label.only_creator_sees_draft",
  sendNotificationPush: "common.label.send_push_notification",
  sendNotificationEmail: "common.label.send_email_notification",
  highlightEnabled: "channel.label.highlight_enabled",
  importantEnabled: "channel.label.important_enabled",
};

/** The fields in which a post keeps them. */
export type OptionFields = Pick<
  Article,
  | "commentAllowed"
  | "reactionAllowed"
  | "accentuateEnabled"
  | "importantEnabled"
  | "showAuthorEnabled"
  | "notificationTypes"
  | "options"
>;

export function articleOptionsOf(article: OptionFields): ArticleOptions {
  return {
    commentingAllowed: article.commentAllowed,
    reactingAllowed: article.reactionAllowed,
    highlightEnabled: article.accentuateEnabled,
    importantEnabled: article.importantEnabled,
    showAuthorEnabled: article.showAuthorEnabled,
    onlyCreatorSeesDraft: Boolean(article.options?.onlyCreatorSeesDraft),
    ...waysOf(article.notificationTypes),
  };
}

/** What new posts of a channel begin with. */
export function articleDefaultsOf(channel: Channel | NewChannel): ArticleOptions {
  // The two switches that only posts have stay undefined here, and become false once they are
  // written to a post.
  return {
    commentingAllowed: channel.articleCommentAllowed,
    reactingAllowed: channel.articleReactionAllowed,
    showAuthorEnabled: channel.articleShowAuthorEnabled,
    onlyCreatorSeesDraft: Boolean(channel.options?.onlyCreatorSeesDraft),
    ...waysOf(channel.articleNotificationTypes),
  };
}

/**
 * Changes the given article directly and returns nothing.
 */
export function writeArticleOptions(article: ArticleToSave, options: ArticleOptions): void {
  article.notificationTypes = notificationTypesOf(options);
  article.commentAllowed = options.commentingAllowed;
  article.reactionAllowed = options.reactingAllowed;
  article.accentuateEnabled = Boolean(options.highlightEnabled);
  article.importantEnabled = Boolean(options.importantEnabled);
  article.showAuthorEnabled = options.showAuthorEnabled;
  // Only this one setting is replaced; others in the options are kept. Spreading works without
  // former options too.
  article.options = { ...article.options, onlyCreatorSeesDraft: options.onlyCreatorSeesDraft };
}

export function writeArticleDefaults(channel: Channel | NewChannel, options: ArticleOptions): void {
  channel.articleNotificationTypes = notificationTypesOf(options);
  channel.articleCommentAllowed = options.commentingAllowed;
  channel.articleReactionAllowed = options.reactingAllowed;
  channel.articleShowAuthorEnabled = options.showAuthorEnabled;
  channel.options = { ...channel.options, onlyCreatorSeesDraft: options.onlyCreatorSeesDraft };
}

/**
 * A missing list counts as empty, so both switches are off.
 */
function waysOf(types: readonly NotificationType[] = []) {
  return {
    sendNotificationPush: types.includes("PUSH"),
    sendNotificationEmail: types.includes("EMAIL"),
  };
}

/**
 * Built from the two switches alone, without looking at the former list: push off and email on
 * give just EMAIL, and both off give an empty list.
 */
function notificationTypesOf(options: ArticleOptions): NotificationType[] {
  return [
    ...(options.sendNotificationPush ? (["PUSH"] as const) : []),
    ...(options.sendNotificationEmail ? (["EMAIL"] as const) : []),
  ];
}
