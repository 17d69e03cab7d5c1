import { type LanguageContainer, VlLanguageService } from "@/base/language/vl-language.service";
import { plain } from "@/base/storage/stored-entry";
import type { DocumentMetadata } from "@/common/documents/document";
import { ImageUrlService } from "@/common/images/image-url.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { generateUserDisplayName } from "@/common/users/user-wrapper";
import { inject } from "@/registry";
import type { Article } from "./article";
import { type ArticleOptions, articleOptionsOf } from "./article-options";

/** One post as the app hands it out: everybody who shows it shares this one object. */
export interface ArticleWrapper {
  article: Article;
  options: ArticleOptions;
  articleChannelDisplayName?: string;
  imageExists: boolean;
  imageUrl?: string;
  /** Missing where the post does not say who wrote it, and where that person is gone. */
  createdByUserId?: string;
  createdByUserDisplayName?: string;
  createdByUserProfileAvatarImageUrl?: string;
  /** Missing where nobody may react. */
  reactionsForCurrentUser?: Record<string, boolean>;
  /** Its files, as soon as somebody has asked for them. */
  languagesArticleDocuments?: LanguageContainer<DocumentMetadata[]>;
}

/** Says anew what follows from the record. */
export function deriveArticleWrapper(wrapper: ArticleWrapper, isForPublicArea = false): void {
  const article = plain(wrapper.article);
  const { id, channelId, lastModifiedImage } = article;
  const urls = inject(ImageUrlService);
  const preview = isForPublicArea
    ? urls.channelArticlePreviewForPublicArea
    : urls.channelArticlePreview;
  Object.assign(wrapper, {
    options: articleOptionsOf(article),
    articleChannelDisplayName: inject(VlLanguageService).getLanguageContentViaContainer(
      article.channelNames,
    ),
    imageExists: Boolean(lastModifiedImage),
    imageUrl: lastModifiedImage && preview(channelId, id, lastModifiedImage),
    reactionsForCurrentUser: article.reactionAllowed
      ? Object.fromEntries(article.userReactionTypes.map((type) => [type, true]))
      : undefined,
  });
  if (!isForPublicArea) void nameAuthor(wrapper);
}

async function nameAuthor(wrapper: ArticleWrapper): Promise<void> {
  const { authorUserId } = wrapper.article;
  const author = await inject(UserCacheService)
    .getUser(authorUserId)
    .catch(() => undefined);
  if (!author || authorUserId !== wrapper.article.authorUserId) return;
  const { isSystemUser, deleted, profileAvatarImageUrl } = author.smallProfile;
  const isNamed = !isSystemUser && !deleted;
  wrapper.createdByUserId = isNamed ? authorUserId : undefined;
  wrapper.createdByUserDisplayName = isNamed ? generateUserDisplayName(author.user) : undefined;
  wrapper.createdByUserProfileAvatarImageUrl = isNamed ? profileAvatarImageUrl : undefined;
}
