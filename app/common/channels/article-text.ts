import { counted } from "@/base/language/numbers";
import { t, type TextKey } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { getTextWithoutHtmlTags, makeTextShorter } from "@/base/utils/plain-text";
import { removeEmbeddedPlaceholderImages } from "@/common/rich-text/embedded-images";
import { VlSocialShareService } from "@/common/sharing/vl-social-share.service";
import { inject } from "@/registry";
import { getWebBaseUrl } from "@/ui/links/app-links";
import type { Article, ArticleInfo, ArticleTexts } from "./article";

/** What a post is called where it is only named. Some have nothing but files. */
export function getArticleDisplayName(article: Article | ArticleInfo, nameless?: TextKey): string {
  return textOf(article, (texts) => [texts.heading, ...contentOf(texts)], nameless);
}

/** "3 Likes" */
export const likesInWords = (count: number) =>
  counted(count, t("common.label.like"), t("common.label.likes"));
export const commentsInWords = (count: number) =>
  counted(count, t("channel.label.comment"), t("channel.label.comments"));

/** Where it opens, within the app. */
export function pathOfArticle(channelId: string, articleId: string, isPublic = false): string {
  const id = encodeURIComponent(channelId);
  const query = `articleId=${encodeURIComponent(articleId)}`;
  return isPublic ? `/publiclink?channelId=${id}&${query}` : `/content/${id}?${query}`;
}

export const getArticleLink = (...article: Parameters<typeof pathOfArticle>) =>
  getWebBaseUrl() + pathOfArticle(...article);

/** Hands the public link to another app. */
export function shareArticle(article: Article): Promise<void> {
  const subject = getArticleDisplayName(article);
  const text = `${subject} ${getArticleLink(article.channelId, article.id, true)}`;
  return inject(VlSocialShareService).share({ text, subject });
}

export const ARTICLE_PARTS = ["heading", "subHeading", "teaserText", "contentText"] as const;
type ArticlePart = (typeof ARTICLE_PARTS)[number];

/** Each part in the best language that has it, and that is the wanted one before all others. */
export function articleText(
  languages: Article["languages"],
  part: ArticlePart,
  wanted?: string,
): string {
  const text = inject(VlLanguageService).getLanguageContentViaContainerAndSubElement<
    ArticleTexts,
    ArticlePart
  >(languages, wanted, part);
  return text ?? "";
}

/**
 * A translation comes with the texts from which it was made, and people can choose languages that the app
 * itself does not speak: whoever shows it gets one text for each part, in the place of the app's language.
 */
export function translatedTexts(
  languages: Article["languages"],
  into: string,
): Article["languages"] {
  const texts = ARTICLE_PARTS.map((part) => [part, articleText(languages, part, into)]);
  return { [inject(VlLanguageService).getLanguage()]: Object.fromEntries(texts) };
}

/** The heading as plain words. */
export const headingOf = (languages: Article["languages"]) =>
  wordsOf(articleText(languages, "heading"));

/** In which language most of it is shown. */
export function languageOf(languages: Article["languages"]): string {
  const language = inject(VlLanguageService);
  const hasText = ({ heading, contentText }: ArticleTexts) => Boolean(heading || contentText);
  return (
    language.getFirstLanguageWithContentForContainerGeneric(languages, undefined, hasText) ??
    language.getLanguage()
  );
}

/** In which language that was written, as far as the back end has noticed. */
export function writtenLanguageOf(languages: Article["languages"]): string {
  const language = languageOf(languages);
  return languages[language]?.languageScore?.isoCode639_1 ?? language;
}

const contentOf = ({ subHeading, teaserText, contentText }: ArticleTexts) => [
  subHeading,
  teaserText,
  contentText,
];

function textOf(
  { languages }: Article | ArticleInfo,
  partsOf: (texts: ArticleTexts) => (string | undefined)[],
  fallback: TextKey = "mynotifications.label.post_has_only_documents",
): string {
  const text = inject(VlLanguageService).getLanguageContentViaCallback((language) => {
    const parts = partsOf(languages[language] ?? {});
    const words = parts.map((part) => part && wordsOf(part)).find(Boolean);
    return words || undefined;
  });
  return text ? makeTextShorter(text) : t(fallback);
}

export const wordsOf = (html: string) =>
  getTextWithoutHtmlTags(removeEmbeddedPlaceholderImages(html).htmlWithoutImagePlaceholder).trim();
