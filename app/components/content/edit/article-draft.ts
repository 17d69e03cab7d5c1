import { VlLanguageService } from "@/base/language/vl-language.service";
import { haveCollided, layOver } from "@/base/records/lay-over";
import { plain } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import type { Article, ArticleTexts, ArticleToSave } from "@/common/channels/article";
import {
  type ArticleOptions,
  articleDefaultsOf,
  writeArticleOptions,
} from "@/common/channels/article-options";
import { languageOf } from "@/common/channels/article-text";
import { timesHere, withZone } from "@/common/channels/article-times";
import type { ArticleWrapper } from "@/common/channels/article-wrapper";
import type { ChannelWrapper } from "@/common/channels/channel-wrapper";
import { defaultHighlightEnd } from "@/common/channels/highlight-end";
import { PictureChoice } from "@/common/files/picture-choice";
import type { EditedText } from "@/common/rich-text-editor/rich-text-editor.controller";
import { isCleared, toStoredTitle } from "@/common/rich-text/title";
import { Live } from "@/live";
import { inject } from "@/registry";
import type { ServerDate } from "@/ui/date/server-date";

/** What its author says of a post; the rest of the record is the back end's. */
type Written = Pick<
  Article,
  | "languages"
  | "scheduledEnabled"
  | "publishedScheduledStart"
  | "publishedScheduledEnd"
  | "accentuateScheduledEnd"
> &
  Required<Pick<Article, "languagesDocumentGalleryIds" | "languagesDocumentEmbeddedGalleryIds">>;

/** A post while somebody writes it. Readers see nothing of it before it is saved. */
export class ArticleDraft extends Live {
  readonly article: Written;
  readonly options: ArticleOptions;
  readonly picture: PictureChoice;
  /** The one that is being written. */
  language: string;
  /** It was to publish itself when the editor opened. */
  private readonly wasScheduled: boolean;
  private before: Written;

  constructor(
    { channel }: ChannelWrapper,
    stored: ArticleWrapper | undefined,
    private readonly simplePost: boolean,
  ) {
    super();
    const known = stored && structuredClone(plain(stored.article));
    this.language = known ? languageOf(known.languages) : inject(VlLanguageService).getLanguage();
    this.article = {
      languages: known?.languages ?? {},
      languagesDocumentGalleryIds: known?.languagesDocumentGalleryIds ?? {},
      languagesDocumentEmbeddedGalleryIds: known?.languagesDocumentEmbeddedGalleryIds ?? {},
      scheduledEnabled: known?.scheduledEnabled ?? false,
      ...timesHere(known ?? {}),
    };
    this.options = stored
      ? { ...plain(stored.options) }
      : { ...articleDefaultsOf(channel), highlightEnabled: false, importantEnabled: false };
    this.picture = new PictureChoice(stored?.imageUrl);
    this.wasScheduled = this.article.scheduledEnabled;
    if (!this.article.languages[this.language]) this.addLanguage(this.language);
    // Posts without files may name none at all.
    for (const language of this.languages) {
      this.article.languagesDocumentGalleryIds[language] ??= [];
    }
    this.before = this.written();
  }

  get hasChanges(): boolean {
    return this.picture.hasChanged || !isEqual(this.written(), this.before);
  }

  /** From now on, only what is changed later counts. */
  wasSaved(): void {
    this.before = this.written();
    this.picture.wasSaved();
  }

  // Texts

  get languages(): string[] {
    return Object.keys(this.article.languages);
  }

  get texts(): ArticleTexts {
    return this.article.languages[this.language] ?? {};
  }

  addLanguage(language: string): void {
    this.article.languages[language] = { heading: "", contentText: "" };
    this.article.languagesDocumentGalleryIds[language] = [];
    this.article.languagesDocumentEmbeddedGalleryIds[language] = [];
  }

  removeLanguage(language: string): void {
    delete this.article.languages[language];
    delete this.article.languagesDocumentGalleryIds[language];
    delete this.article.languagesDocumentEmbeddedGalleryIds[language];
  }

  /** What was written last in a language may come when that is gone. */
  write(language: string, { optionalTitle = "", content, embeddedGalleryIds }: EditedText): void {
    const texts = this.article.languages[language];
    if (!texts) return;
    texts.heading = toStoredTitle(optionalTitle);
    texts.contentText = isCleared(content) ? "" : content;
    this.article.languagesDocumentEmbeddedGalleryIds[language] = embeddedGalleryIds;
  }

  /** Whether readers of the language that is being written would find anything. */
  get hasContent(): boolean {
    const { heading, contentText } = this.texts;
    return Boolean(heading || contentText || this.galleryIds.length);
  }

  // Files

  get galleryIds(): string[] {
    return this.article.languagesDocumentGalleryIds[this.language] ?? [];
  }

  set galleryIds(galleryIds: string[]) {
    this.article.languagesDocumentGalleryIds[this.language] = galleryIds;
  }

  /** A file may arrive when another language is being written. */
  attach(language: string, galleryId: string): void {
    this.article.languagesDocumentGalleryIds[language]?.push(galleryId);
  }

  // Times

  get start(): ServerDate | undefined {
    return this.article.publishedScheduledStart;
  }

  /** Without a day, a post does not publish itself; with another one, it does again. */
  set start(start: ServerDate | undefined) {
    this.article.publishedScheduledStart = start;
    this.article.scheduledEnabled = this.wasScheduled && Boolean(start);
  }

  get highlightEnd(): ServerDate | undefined {
    return this.article.accentuateScheduledEnd;
  }

  /** A post stands out until a day, or not at all. */
  set highlightEnd(end: ServerDate | undefined) {
    this.article.accentuateScheduledEnd = end;
    this.options.highlightEnabled = Boolean(end);
  }

  highlight(isOn: boolean, isPublished: boolean): void {
    this.highlightEnd = isOn
      ? defaultHighlightEnd({ ...this.article, published: isPublished })
      : undefined;
  }

  /** Without the languages in which nobody has written anything. */
  toSave(): ArticleToSave & Written {
    const article = this.written();
    for (const [language, texts] of Object.entries(article.languages)) {
      const { heading, subHeading, teaserText, contentText } = texts;
      const files = article.languagesDocumentGalleryIds[language] ?? [];
      const isEmpty = !heading && !subHeading && !teaserText && !contentText && !files.length;
      if (isEmpty && language !== this.language) delete article.languages[language];
    }
    return { ...article, simplePost: this.simplePost, manuallySorted: true };
  }

  /** What was changed here, laid over the post as it is now: others may have changed more. */
  layOver(present: Article): Article {
    const post = layOver({ ...present, ...timesHere(present) }, this.before, this.toSave());
    return withZone(post, present);
  }

  /** Whether somebody else has rewritten the same texts since they were opened here. */
  hasCollidedWith({ languages }: Article): boolean {
    return haveCollided(languages, this.before.languages, this.toSave().languages);
  }

  private written(): Written {
    const article = structuredClone(plain(this.article));
    writeArticleOptions(article, this.options);
    return article;
  }
}
