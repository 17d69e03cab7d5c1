/*
 * Turns the typed text into hits by kind. What the app has stored shows at once, and two questions
 * to the back end, one for content and one for people, add their answers as they come. Every
 * change of the hits for a text goes through `show`, which also settles the kinds on offer and the
 * chosen one. An answer is dropped when the trimmed text has changed since it was asked for.
 */
import { appEvents } from "@/base/events/app-events";
import { LatestQuestion } from "@/base/requests/latest-question";
import { appRouter } from "@/base/router/app-router";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { ArticleComment } from "@/common/channels/article";
import { ArticleOpenerService } from "@/common/channels/article-opener.service";
import { showMessage } from "@/common/messages/show-message";
import { type FoundMessage, FullTextSearchService } from "@/common/search/full-text-search.service";
import { UserSearchService } from "@/common/users/user-search.service";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { addFound, findStored, type HitKind, NO_HITS, type SearchHits } from "./search-hits";

/** How long a text stays as it is before the back end is asked for it. */
const TYPING_PAUSE = 500;
/** Of a kind with so many, there may be more. */
const MOST = 30;

/** Searches the whole app. */
export class FullTextSearchController extends DialogController<object, void> {
  private readonly people = inject(UserSearchService);
  private readonly contentQuestion = new LatestQuestion();
  private readonly peopleQuestion = new LatestQuestion();
  private areMorePeopleFound = false;

  text = "";
  hits: SearchHits = NO_HITS;
  /** Those with hits. While the back end is searching, all stay: none goes away under the finger. */
  kinds = this.offeredKinds;
  /** What the person reads or has chosen. It stays as long as there is something of it. */
  kind?: HitKind;

  override beforeEnter(): void {
    // Some hits name where they are from, and lead there.
    const searchAgain = () => void this.search();
    this.untilEnd(
      appRouter.afterEach((to, from) => to.path !== from.path && this.closeModal()),
      appEvents.on("form:processed", searchAgain),
      appEvents.on("form:deleted", searchAgain),
      appEvents.on("user:deleted", ({ userId }) => {
        // Goes through `show`, so that the kind of users disappears too when this was the last one
        // and no search is running.
        this.show({ ...this.hits, users: this.hits.users.filter((id) => id !== userId) });
      }),
      appEvents.on("task:tag-clicked", ({ tag }) => {
        this.closeModal();
        void inject(NavigationService).navigateToAllTasks(tag.id);
      }),
    );
  }

  get isSearching(): boolean {
    return this.contentQuestion.isOpen || this.peopleQuestion.isOpen;
  }

  get hasFailed(): boolean {
    return this.contentQuestion.hasFailed;
  }

  mayHaveMore(kind: HitKind): boolean {
    // The list of users mixes stored and found ones, so its length tells nothing and the back
    // end's own word counts. For the others, 30 hits mean there may be more, 29 mean there are
    // not.
    return kind === "users" ? this.areMorePeopleFound : this.hits[kind].length >= MOST;
  }

  type(text: string): void {
    this.text = text;
    void this.search(TYPING_PAUSE);
  }

  async search(delayMs = 0): Promise<void> {
    const text = this.text.trim();
    if (!text) return this.reset();
    // Both questions start before the stored hits are shown and are awaited only afterwards:
    // `show` then sees an open search and takes no kind away.
    const people = this.searchPeople(text, delayMs);
    const content = this.searchContent(text, delayMs);
    const stored = findStored(text);
    this.show({ ...stored, users: this.maySeePeople ? stored.users : [] });
    await Promise.all([people, content]);
  }

  /** Whoever goes on to the group leaves the search behind. */
  async openMessage({ groupId, id: messageId }: FoundMessage): Promise<void> {
    if (await showMessage(groupId, messageId)) this.closeModal();
  }

  /** The post lies over the search, as those among the hits do. */
  openComment({ channelArticleInfo }: ArticleComment): void {
    if (!channelArticleInfo) return;
    const { channelId, articleId: id } = channelArticleInfo;
    void inject(ArticleOpenerService).show({ channelId, id }, { scrollToLastComment: true });
  }

  private get maySeePeople(): boolean {
    return inject(AppSystemService).maySeeUserDirectory();
  }

  private get offeredKinds(): HitKind[] {
    const company = inject(TenantConfigurationService).getTenantProperties();
    const isOffered: Partial<Record<HitKind, boolean>> = {
      forms: company.formEnabled,
      campaigns: company.campaignEnabled,
      surveys: company.surveyEnabled,
      tasks: company.taskEnabled,
      users: this.maySeePeople,
    };
    // Kinds without an entry above, such as messages, are always offered. One with an entry needs
    // a true value, so an undefined setting hides it. The order is that of the keys in `NO_HITS`.
    return (Object.keys(NO_HITS) as HitKind[]).filter((kind) =>
      kind in isOffered ? isOffered[kind] : true,
    );
  }

  private reset(): void {
    this.contentQuestion.drop();
    this.peopleQuestion.drop();
    this.hits = NO_HITS;
    this.kinds = this.offeredKinds;
    this.kind = undefined;
  }

  /**
   * With a stored task for "ship", tasks is chosen while all offered kinds stay. When two messages
   * arrive and the search is over, the kinds shrink to messages and tasks, and tasks stays chosen.
   */
  private show(hits: SearchHits): void {
    this.hits = hits;
    const found = this.offeredKinds.filter((kind) => hits[kind].length > 0);
    if (this.isSearching) {
      this.kinds = this.offeredKinds.filter(
        (kind) => found.includes(kind) || this.kinds.includes(kind),
      );
      this.kind ??= found[0];
    } else {
      this.kinds = found;
      if (!this.kind || !found.includes(this.kind)) this.kind = found[0];
    }
  }

  private async searchContent(text: string, delayMs: number): Promise<void> {
    const ask = () => inject(FullTextSearchService).fullTextSearch(text);
    const found = await this.contentQuestion.ask(ask, { delayMs });
    // Without an answer the same hits are shown again, since the kinds kept during the search may
    // now have to go.
    if (text === this.text.trim()) this.show(found ? addFound(this.hits, found) : this.hits);
  }

  private async searchPeople(text: string, delayMs: number): Promise<void> {
    if (!this.maySeePeople) return;
    const ask = () => this.people.serverBasicSearch(text);
    const found = await this.peopleQuestion.ask(ask, { delayMs });
    if (text !== this.text.trim()) return;
    if (found) this.areMorePeopleFound = found.moreHitsAvailable;
    const users = this.people.mergeSearchResult(this.hits.users, found?.userIds ?? []);
    // Takes the hits as they are after the wait, so content that arrived in the meantime is kept.
    this.show({ ...this.hits, users });
  }
}
