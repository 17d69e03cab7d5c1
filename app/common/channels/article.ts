import type { LanguageContainer } from "@/base/language/vl-language.service";
import type { ServerDate } from "@/ui/date/server-date";

type Id = string;

export type NotificationType = "PUSH" | "EMAIL";

export interface Reactions {
  /** Those of the signed-in person. "LIKE" is the only one. */
  userReactionTypes: string[];
  userReactionTypesDetails: Record<string, { userId: Id }[]>;
}

/** A post as the back end knows and sends one. */
export interface Article extends Reactions {
  id: Id;
  channelId: Id;
  channelNames: LanguageContainer;
  authorUserId: Id;
  languages: LanguageContainer<ArticleTexts>;
  /** Its files, in the order in which they show. */
  languagesDocumentGalleryIds?: LanguageContainer<Id[]>;
  /** Those that stand in its text. */
  languagesDocumentEmbeddedGalleryIds?: LanguageContainer<Id[]>;
  /** Without it, the post is a draft. */
  published: boolean;
  /** It is published and withdrawn at these times. */
  scheduledEnabled: boolean;
  publishedScheduledStart?: ServerDate;
  publishedScheduledEnd?: ServerDate;
  /** Where the clocks show all its times: `timesHere` says what ours show then. */
  publishTimezone?: string;
  publishedAt?: string;
  createdAt: string;
  lastModified: string;
  /** Missing where it has no picture of its own. */
  lastModifiedImage?: string;
  countComments: number;
  countUserReads: number;
  userReadDetails: { userId: Id }[];
  pinEnabled: boolean;
  /** It stands out on the start page until then. */
  accentuateEnabled: boolean;
  accentuateScheduledEnd?: ServerDate;
  importantEnabled: boolean;
  /** Visitors who aren't signed in see it, too. */
  publicEnabled: boolean;
  /** The signed-in person hears of new comments. */
  notificationActive: boolean;
  notificationTypes: NotificationType[];
  commentAllowed: boolean;
  reactionAllowed: boolean;
  showAuthorEnabled: boolean;
  /** Written without title and picture, as everybody may in some channels. */
  simplePost: boolean;
  /** Its files stand in the order of their author, and not by their times. */
  manuallySorted: boolean;
  /** From 1, in channels whose order is set by hand. */
  position?: number;
  options?: { onlyCreatorSeesDraft?: boolean };
}

export interface ArticleTexts {
  heading?: string;
  subHeading?: string;
  teaserText?: string;
  /** Rich text. */
  contentText?: string;
  languageScore?: { isoCode639_1: string };
}

/** What an editor sends; the back end knows the rest. */
export type ArticleToSave = Partial<Article> & { imageUpdated?: boolean; imageDeleted?: boolean };

export interface ArticleComment extends Reactions {
  commentId: Id;
  /** Rich text. */
  text: string;
  authorUserId: Id;
  createdAt: string;
  /** The same as before where nobody has changed it. */
  lastModified: string;
  documentEmbeddedGalleryIds: Id[];
  languageScore?: { isoCode639_1: string };
  /** Only where a search has found it. */
  channelArticleInfo?: ArticleInfo;
}

/** As much of a post as names it. */
export interface ArticleInfo {
  articleId: Id;
  channelId: Id;
  languages: LanguageContainer<ArticleTexts>;
  showAuthorEnabled: boolean;
}
