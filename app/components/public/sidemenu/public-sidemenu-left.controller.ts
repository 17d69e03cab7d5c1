import { sortedByName } from "@/base/language/sort-names";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { ArticleCacheService } from "@/common/channels/article-cache.service";
import { ARTICLE_PARTS, articleText, wordsOf } from "@/common/channels/article-text";
import type { ArticleWrapper } from "@/common/channels/article-wrapper";
import { PublicArticlesService } from "@/common/channels/public-articles.service";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import { LinkCacheService } from "@/common/links/link-cache.service";
import type { LinkRecord } from "@/common/links/link-record";
import { MapCacheService } from "@/common/maps/map-cache.service";
import { BASE_CONFIG } from "@/config";
import { Controller } from "@/controller";
import { derived } from "@/live";
import { inject } from "@/registry";

export interface Entry {
  id: string;
  name: string;
  link?: LinkRecord;
}

/** What a company shows to visitors, and the search through it. */
export class PublicSidemenuLeftController extends Controller {
  private readonly language = inject(VlLanguageService);
  private readonly posts = inject(PublicArticlesService);
  private readonly articles = inject(ArticleCacheService);
  private readonly templates = inject(FormTemplatesService);
  private readonly mapCache = inject(MapCacheService);
  private readonly linkCache = inject(LinkCacheService);

  private text = "";
  /** As people read them. To take them out of all posts at every letter would be slow. */
  private readonly read = derived(() =>
    (this.posts.articles ?? []).map((wrapper) => ({
      wrapper,
      texts: ARTICLE_PARTS.map((part) => wordsOf(articleText(wrapper.article.languages, part))),
    })),
  );

  constructor() {
    super();
    // The pages say what has failed.
    this.posts.load().catch(() => undefined);
  }

  get searchText(): string {
    return this.text;
  }

  set searchText(text: string) {
    if (text && !this.text) void this.loadFiles();
    this.text = text;
  }

  /** Whether an entry stays while somebody searches. */
  finds(name = ""): boolean {
    return name.toLowerCase().startsWith(this.text.toLowerCase());
  }

  /** Those that tell visitors anything. */
  get channels(): Entry[] {
    const names = new Map(
      this.posts.articles
        ?.toReversed()
        .map(({ article }) => [article.channelId, article.channelNames]),
    );
    return byName([...names].map(([id, texts]) => ({ id, name: this.nameIn(texts) })));
  }

  get forms(): Entry[] {
    const templates = this.templates.getCachedFormTemplateWrappers();
    return byName(
      templates.map(({ formTemplate }) => ({
        id: formTemplate.id,
        name: this.templates.nameOf(formTemplate),
      })),
    );
  }

  get maps(): Entry[] {
    const maps = this.mapCache.getCachedMaps();
    return byName(maps.map((map) => ({ id: map.id, name: this.mapCache.nameOf(map) })));
  }

  /** In the order of the company. */
  get links(): Entry[] {
    const links = this.linkCache.getCachedLinks();
    return links.map((link) => ({ id: link.id, name: this.linkCache.nameOf(link), link }));
  }

  get hasCalendar(): boolean {
    return Boolean(inject(TenantConfigurationService).getTenantProperties().calendarEnabled);
  }

  get quizName(): string {
    const { quiz } = BASE_CONFIG.switches;
    return quiz?.activeInPublicArea ? this.nameIn(quiz.names) : "";
  }

  /** The posts that hold what is searched for, in their texts or in what their files are called. */
  get found(): ArticleWrapper[] {
    const word = this.text.toLowerCase();
    if (!word) return [];
    const holds = (text = "") => text.toLowerCase().includes(word);
    return this.read
      .filter(
        ({ wrapper, texts }) =>
          texts.some(holds) ||
          this.articles
            .documentsOf(wrapper)
            .some(({ filename, comment }) => holds(filename) || holds(comment)),
      )
      .map(({ wrapper }) => wrapper);
  }

  /** What their files are called is asked for only when somebody begins to search. */
  private async loadFiles(): Promise<void> {
    const articles = await this.posts.load().catch(() => []);
    for (const wrapper of articles) {
      void this.articles.refreshDocumentInfos(wrapper, true).catch(() => undefined);
    }
  }

  private nameIn(texts: Record<string, string> | undefined): string {
    return this.language.getLanguageContentViaContainer(texts) ?? "";
  }
}

/** One without a name comes last. */
function byName(entries: Entry[]): Entry[] {
  const sorted = sortedByName(entries, ({ name }) => name);
  return [...sorted.filter(({ name }) => name), ...sorted.filter(({ name }) => !name)];
}
