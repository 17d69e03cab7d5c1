import { makeSearchable } from "@/base/utils/make-searchable";
import type { ArticleComment } from "@/common/channels/article";
import { ArticleCacheService } from "@/common/channels/article-cache.service";
import type { ArticleWrapper } from "@/common/channels/article-wrapper";
import type { DocumentMetadata } from "@/common/documents/document";
import { DocumentCacheService } from "@/common/documents/document-cache.service";
import type { FormInstance } from "@/common/forms/form";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import type { GroupEvent } from "@/common/group-events/group-event";
import type {
  FoundMessage,
  FoundSending,
  FullTextSearchResult,
} from "@/common/search/full-text-search.service";
import type { TaskWrapper } from "@/common/tasks/task-wrapper";
import { TasksCacheService } from "@/common/tasks/tasks-cache.service";
import { UserSearchService } from "@/common/users/user-search.service";
import { inject } from "@/registry";

/**
 * All that a search has found, by kind. A new kind gets its list here, its heading and its rows in the dialog,
 * and a line in the functions below that find it in the app and in the answer of the back end.
 */
export interface SearchHits {
  messages: FoundMessage[];
  articles: ArticleWrapper[];
  comments: ArticleComment[];
  documents: DocumentMetadata[];
  events: GroupEvent[];
  forms: FormInstance[];
  campaigns: FoundSending[];
  surveys: FoundSending[];
  tasks: TaskWrapper[];
  users: string[];
}

export type HitKind = keyof SearchHits;

export const NO_HITS: SearchHits = {
  messages: [],
  articles: [],
  comments: [],
  documents: [],
  events: [],
  forms: [],
  campaigns: [],
  surveys: [],
  tasks: [],
  users: [],
};

/** What the app knows already: it stands there while the back end is still searching. */
export function findStored(text: string): SearchHits {
  const people = inject(UserSearchService);
  // It is there once somebody has opened it.
  const inDirectory = people.findUsersInCache(text);
  const words = makeSearchable(text);
  const has = (...texts: (string | undefined)[]) =>
    texts.some((one) => one && makeSearchable(one).includes(words));
  return {
    ...NO_HITS,
    documents: inject(DocumentCacheService).all.filter(({ filename }) => has(filename)),
    events: inject(EventCacheService)
      .upcoming()
      .filter(({ name, description }) => has(name, description)),
    tasks: inject(TasksCacheService)
      .getCachedUncompletedTasks()
      .filter(({ searchText }) => searchText.includes(words)),
    users: inDirectory.length > 0 ? inDirectory : people.basicSearchInOwnGroups(text),
  };
}

/** Adds what the back end has found. It looks into the files, too, and the app at what is new. */
export function addFound(stored: SearchHits, found: FullTextSearchResult): SearchHits {
  const articles = inject(ArticleCacheService);
  const templates = inject(FormTemplatesService);
  const isKnown = ({ templateId }: FoundSending) =>
    templates.getCachedFormTemplateWrapper(templateId) !== undefined;
  const entries = found.documents.flatMap(({ entry }) => entry ?? []);
  return {
    ...stored,
    messages: found.messages,
    articles: found.articles.map((article) => articles.take(article)),
    comments: found.comments,
    documents: unite(stored.documents, entries, ({ galleryId }) => galleryId),
    events: unite(stored.events, found.events, ({ id }) => id),
    forms: found.forms.filter(isKnown),
    campaigns: found.campaigns.filter(isKnown),
    surveys: found.surveys.filter(isKnown),
  };
}

function unite<T>(some: readonly T[], others: readonly T[], idOf: (one: T) => string): T[] {
  const known = new Set(some.map(idOf));
  return [...some, ...others.filter((one) => !known.has(idOf(one)))];
}
