/*
 * Turns each question or message about badges into one HTTP request. Nearly all addresses start
 * with `me`, which looks up the signed-in person at the moment of the call, and the resets of
 * single things share one private method that sends a DELETE. Nothing is kept here: the answers go
 * straight to the caller, and so do failures, as rejected promises.
 */
import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import type { BadgeHistory, BadgesResponse } from "./badge";

/**
 * It has to end with a slash, because `user` is put right behind it.
 */
const ROOT = BaseUrl.badge;

/** The calls of the badge service. All are about the signed-in person. */
export class BadgeDataService {
  private readonly http = inject(HttpClient);
  private readonly user = inject(UserService);

  async loadBadgesForUser(): Promise<BadgesResponse> {
    return this.http.get(this.me);
  }

  async loadBadgeHistoryForUser(): Promise<BadgeHistory> {
    return this.http.get(`${this.me}/history`);
  }

  async setHistorySeenDate(): Promise<unknown> {
    return this.http.put(`${this.me}/history/lastdisplay`, { seen: true }, { isUnasked: true });
  }

  /**
   * The same call sets the mark with true and lifts it with false.
   */
  async markGroupAsUnread(groupId: string, groupUnread: boolean): Promise<unknown> {
    return this.http.put(path`${this.me}/group/${groupId}/groupunread`, { groupUnread });
  }

  /**
   * The type is the back end's spelling of a badge key, such as MESSAGE_NEW for messageNew.
   */
  async resetGroupBadge(groupId: string, type: string): Promise<unknown> {
    return this.reset(path`group/${groupId}/type/${type}`);
  }

  async resetGroupEventBadge(groupId: string, eventId: string): Promise<unknown> {
    return this.reset(path`group/${groupId}/event/${eventId}`);
  }

  async resetGroupDocumentBadge(groupId: string, galleryId: string): Promise<unknown> {
    return this.reset(path`group/${groupId}/document/${galleryId}`);
  }

  async resetChannelBadge(channelId: string, type: string): Promise<unknown> {
    return this.reset(path`channel/${channelId}/type/${type}`);
  }

  /** The post itself, its likes, its comments and theirs. */
  async resetChannelArticleBadge(channelId: string, articleId: string): Promise<unknown> {
    return this.reset(path`channel/${channelId}/article/${articleId}/all`);
  }

  async resetTaskBadge(taskContainerId: string, taskId: string): Promise<unknown> {
    return this.reset(path`task-container/${taskContainerId}/task/${taskId}`);
  }

  async resetFormTemplateBadge(formTemplateId: string, type: string): Promise<unknown> {
    return this.reset(path`template/${formTemplateId}/type/${type}`);
  }

  async resetFormBadge(formTemplateId: string, formId: string): Promise<unknown> {
    return this.reset(path`template/${formTemplateId}/form/${formId}`);
  }

  async resetDispatchBadge(dispatchMappingId: string, entryId: string): Promise<unknown> {
    return this.reset(path`dispatch/mapping/${dispatchMappingId}/entry/${entryId}`);
  }

  /**
   * The address stops before any mapping or entry, and so means all delivered documents.
   */
  async resetAllDispatchBadges(): Promise<unknown> {
    return this.reset("dispatch/mapping");
  }

  /** Answers what remains. */
  async resetAllBadges(): Promise<BadgesResponse> {
    // Here the person is named in the body and not in the address, which is why this call does not
    // start from `me`.
    return this.http.put(`${ROOT}user/reset`, { userId: this.userId });
  }

  /** What was seen is read: nobody has to press anything for that. */
  private reset(what: string): Promise<unknown> {
    // Without a signed-in person, `me` throws before there is a promise. The callers are async and
    // turn that into a rejection; a new caller has to be async as well, or its own callers would
    // get a plain throw.
    return this.http.delete(`${this.me}/${what}`, { isUnasked: true });
  }

  /** Some calls wait before they are sent, and the person may have signed out meanwhile. */
  private get userId(): string {
    const userId = this.user.getUserId();
    if (!userId) throw new Error("user_already_signed_out");
    return userId;
  }

  /**
   * A getter and not a field, so that a call after another sign-in does not go out under the
   * former person's id.
   */
  private get me(): string {
    return path`${ROOT}user/${this.userId}`;
  }
}
