import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import type { Article, ArticleComment } from "@/common/channels/article";
import type { DocumentMetadata } from "@/common/documents/document";
import type { FormInstance, FormSending } from "@/common/forms/form";
import type { GroupEvent } from "@/common/group-events/group-event";
import type { Message } from "@/common/messages/message";
import { inject } from "@/registry";

export type FoundMessage = Message & { groupId: string };

/** What waits for the person is his own form, and all else the sending. */
export type FoundSending = FormInstance | FormSending;

/** At most thirty of each kind. */
export interface FullTextSearchResult {
  messages: FoundMessage[];
  articles: Article[];
  comments: ArticleComment[];
  /** Their contents are searched, too. */
  documents: { entry?: DocumentMetadata }[];
  events: GroupEvent[];
  forms: FormInstance[];
  campaigns: FoundSending[];
  surveys: FoundSending[];
}

/** Looks for a text in all that the person may see, but for people. */
export class FullTextSearchService {
  fullTextSearch(text: string): Promise<FullTextSearchResult> {
    return inject(HttpClient).get(`${BaseUrl.content}search`, { params: { text } });
  }
}
