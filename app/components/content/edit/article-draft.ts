import { VlLanguageService } from "@/base/language/vl-language.service";
import { EditedRecord } from "@/base/records/edited-record";
import { plain } from "@/base/storage/stored-entry";
import type { Article, ArticleTexts, ArticleToSave } from "@/common/channels/article";
import {
  articleDefaultsOf,
  type ArticleOptions,
  articleOptionsOf,
  type OptionFields,
  writeArticleOptions,
} from "@/common/channels/article-options";
import { languageOf } from "@/common/channels/article-text";
import { timesHere, withZone } from "@/common/channels/article-times";
import type { ArticleWrapper } from "@/common/channels/article-wrapper";
import type { ChannelWrapper } from "@/common/channels/channel-wrapper";
import { defaultHighlightEnd } from "@/common/channels/highlight-end";
import { PictureChoice } from "@/common/files/picture-choice";
import type { EditedText } from "@/common/rich-text-editor/edited-text";
import { isCleared, toStoredTitle } from "@/common/rich-text/title";
import { inject } from "@/registry";
import type { ServerDate } from "@/ui/date/server-date";

/** What its author says of a post; the rest of the record is the back end's. */
type Written = OptionFields &
  Pick<
    Article,
    | "languages"
    | "scheduledEnabled"
    | "publishedScheduledStart"
    | "publishedScheduledEnd"
    | "accentuateScheduledEnd"
  > &
  Required<Pick<Article, "languagesDocumentGalleryIds" | "languagesDocumentEmbeddedGalleryIds">>;

/** A post while somebody writes it. Readers see nothing of it before it is saved. */
export class ArticleDraft extends EditedRecord<Written> {
  readonly picture: PictureChoice;
  private chosenLanguage: string;

  constructor(
    channelWrapper: ChannelWrapper,
    stored: ArticleWrapper | undefined,
    private readonly simplePost: boolean,
  ) {
    const known = stored && plain(stored.article);
    const language = known ? languageOf(known.languages) : inject(VlLanguageService).getLanguage();
    super(known ? writtenOf(known, language) : newArticle(channelWrapper, language));
    this.chosenLanguage = language;
    this.picture = new PictureChoice(stored?.imageUrl);
  }

  get article(): Written {
    return this.draft;
  }

  override get hasChanges(): boolean {
    return this.picture.hasChanged || super.hasChanges;
  }

  get options(): ArticleOptions {
    return articleOptionsOf(this.draft);
  }

  set options(options: ArticleOptions) {
    writeArticleOptions(this.draft, options);
  }

  // Texts

  /** The one that is being written. It may be gone with changes that somebody drops. */
  get language(): string {
    const { languages, chosenLanguage } = this;
    return languages.includes(chosenLanguage) ? chosenLanguage : (languages[0] ?? chosenLanguage);
  }

  set language(language: string) {
    this.chosenLanguage = language;
  }

  get languages(): string[] {
    return Object.keys(this.draft.languages);
  }

  get texts(): ArticleTexts {
    return this.draft.languages[this.language] ?? {};
  }

  addLanguage(language: string): void {
    writeEmpty(this.draft, language);
  }

  removeLanguage(language: string): void {
    delete this.draft.languages[language];
    delete this.draft.languagesDocumentGalleryIds[language];
    delete this.draft.languagesDocumentEmbeddedGalleryIds[language];
  }

  /** What was written last in a language may come when that is gone. */
  write(language: string, { optionalTitle = "", content, embeddedGalleryIds }: EditedText): void {
    const texts = this.draft.languages[language];
    if (!texts) return;
    texts.heading = toStoredTitle(optionalTitle);
    texts.contentText = isCleared(content) ? "" : content;
    this.draft.languagesDocumentEmbeddedGalleryIds[language] = embeddedGalleryIds;
  }

  /** Whether readers of the language that is being written would find anything. */
  get hasContent(): boolean {
    const { heading, contentText } = this.texts;
    return Boolean(heading || contentText || this.galleryIds.length);
  }

  // Files

  get galleryIds(): string[] {
    return this.draft.languagesDocumentGalleryIds[this.language] ?? [];
  }

  set galleryIds(galleryIds: string[]) {
    this.draft.languagesDocumentGalleryIds[this.language] = galleryIds;
  }

  /** A file may arrive when another language is being written. */
  attach(language: string, galleryId: string): void {
    this.draft.languagesDocumentGalleryIds[language]?.push(galleryId);
  }

  // Times

  get start(): ServerDate | undefined {
    return this.draft.publishedScheduledStart;
  }

  /** Without a day, a post does not publish itself; with another one, it does again. */
  set start(start: ServerDate | undefined) {
    this.draft.publishedScheduledStart = start;
    this.draft.scheduledEnabled = this.before.scheduledEnabled && Boolean(start);
  }

  get highlightEnd(): ServerDate | undefined {
    return this.draft.accentuateScheduledEnd;
  }

  /** A post stands out until a day, or not at all. */
  set highlightEnd(end: ServerDate | undefined) {
    this.draft.accentuateScheduledEnd = end;
    this.draft.accentuateEnabled = Boolean(end);
  }

  highlight(isOn: boolean, isPublished: boolean): void {
    this.highlightEnd = isOn
      ? defaultHighlightEnd({ ...this.draft, published: isPublished })
      : undefined;
  }

  // Saving

  toSave(): ArticleToSave & Written {
    return this.complete(this.takeCopy());
  }

  /** What was changed here, laid over the post as it is now: others may have changed more. */
  toSaveOver(present: Article): Article {
    const post = this.layOver({ ...present, ...timesHere(present) });
    return this.complete(withZone(post, present));
  }

  /** Without the languages in which nobody has written anything. */
  private complete<T extends ArticleToSave & Pick<Article, "languages">>(post: T): T {
    const languages = Object.entries(post.languages).filter(([language, texts]) => {
      const { heading, subHeading, teaserText, contentText } = texts;
      const hasFiles = Boolean(post.languagesDocumentGalleryIds?.[language]?.length);
      const hasTexts = Boolean(heading || subHeading || teaserText || contentText);
      return hasTexts || hasFiles || language === this.language;
    });
    const { simplePost } = this;
    return { ...post, languages: Object.fromEntries(languages), simplePost, manuallySorted: true };
  }
}

function writtenOf(article: Article, language: string): Written {
  const written = structuredClone({
    languages: article.languages,
    languagesDocumentGalleryIds: article.languagesDocumentGalleryIds ?? {},
    languagesDocumentEmbeddedGalleryIds: article.languagesDocumentEmbeddedGalleryIds ?? {},
    scheduledEnabled: article.scheduledEnabled,
    ...timesHere(article),
  }) as Written;
  // As they are written here: otherwise, to tick a box and untick it would be a change.
  writeArticleOptions(written, articleOptionsOf(article));
  if (!written.languages[language]) writeEmpty(written, language);
  // Posts without files may name none at all.
  for (const one of Object.keys(written.languages)) written.languagesDocumentGalleryIds[one] ??= [];
  return written;
}

function newArticle({ channel }: ChannelWrapper, language: string): Written {
  const written = {
    languages: {},
    languagesDocumentGalleryIds: {},
    languagesDocumentEmbeddedGalleryIds: {},
    scheduledEnabled: false,
  } as Written;
  writeArticleOptions(written, articleDefaultsOf(channel));
  writeEmpty(written, language);
  return written;
}

function writeEmpty(article: Written, language: string): void {
  article.languages[language] = { heading: "", contentText: "" };
  article.languagesDocumentGalleryIds[language] = [];
  article.languagesDocumentEmbeddedGalleryIds[language] = [];
}
