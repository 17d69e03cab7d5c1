import { LatestQuestion } from "@/base/requests/latest-question";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { ArticleComment } from "@/common/channels/article";
import { ArticleOpener } from "@/common/channels/article-opener.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { type FoundMessage, FullTextSearchService } from "@/common/search/full-text-search.service";
import { UserSearchService } from "@/common/users/user-search.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { t } from "@/base/language/texts";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { addFound, findStored, type HitKind, NO_HITS, type SearchHits } from "./search-hits";

/** How long a text stays as it is before the back end is asked for it. */
const TYPING_PAUSE = 500;
/** Of a kind with so many, there may be more. */
const MOST = 30;

/** Searches the whole app. */
export class FullTextSearchController extends DialogController<{ text?: string }, void> {
  private readonly people = inject(UserSearchService);
  private readonly contentQuestion = new LatestQuestion();
  private readonly peopleQuestion = new LatestQuestion();

  text = this.parameters.text ?? "";
  hits: SearchHits = NO_HITS;
  private chosen?: HitKind;

  get isSearching(): boolean {
    return this.contentQuestion.isOpen || this.peopleQuestion.isOpen;
  }

  get hasFailed(): boolean {
    return this.contentQuestion.hasFailed;
  }

  /** Those with something in them; before anything is typed, all that can be searched. */
  get kinds(): HitKind[] {
    const all = Object.keys(NO_HITS) as HitKind[];
    const offered = all.filter((kind) => {
      if (kind === "users") return this.maySeePeople;
      const { taskEnabled } = inject(TenantConfigurationService).getTenantProperties();
      return kind !== "tasks" || taskEnabled;
    });
    return this.text.trim() ? offered.filter((kind) => this.hits[kind].length > 0) : offered;
  }

  /** The one that the person has chosen, as long as it has something to show. */
  get kind(): HitKind | undefined {
    const { kinds, chosen } = this;
    return chosen && kinds.includes(chosen) ? chosen : kinds[0];
  }

  set kind(kind: HitKind | undefined) {
    this.chosen = kind;
  }

  get isEmpty(): boolean {
    return Boolean(this.text.trim()) && this.kinds.length === 0;
  }

  mayHaveMore(kind: HitKind): boolean {
    return this.hits[kind].length >= MOST;
  }

  type(text: string): void {
    this.text = text;
    void this.search(TYPING_PAUSE);
  }

  async search(delayMs = 0): Promise<void> {
    const { text } = this;
    if (!text.trim()) {
      this.hits = NO_HITS;
      this.contentQuestion.drop();
      this.peopleQuestion.drop();
      return;
    }
    const stored = findStored(text);
    this.hits = { ...stored, users: this.maySeePeople ? stored.users : [] };
    void this.searchPeople(text, delayMs);
    const found = await this.contentQuestion.ask(
      () => inject(FullTextSearchService).fullTextSearch(text.trim()),
      { delayMs },
    );
    if (found) this.hits = addFound(this.hits, found);
  }

  /** Whoever goes on to the group leaves the search behind. */
  async openMessage({ groupId, id: messageId }: FoundMessage): Promise<void> {
    if (!inject(GroupCacheService).existsCachedGroup(groupId)) {
      void inject(VlPopupService).alert(
        t("mynotifications.popup.title.group_cannot_be_opened"),
        t("mynotifications.popup.body.group_cannot_be_opened"),
        t("common.button.ok_got_it"),
      );
      return;
    }
    const dialogs = inject(VlModalService);
    const parameters = { groupId, messageId, showJumpToGroupButton: true };
    if ((await dialogs.showMessages(parameters)) === "navigate_to_group") this.closeModal();
  }

  openComment({ channelArticleInfo }: ArticleComment): void {
    if (!channelArticleInfo) return;
    const { channelId, articleId: id } = channelArticleInfo;
    this.closeModal();
    void inject(ArticleOpener).show({ channelId, id }, { scrollToLastComment: true });
  }

  private get maySeePeople(): boolean {
    return inject(AppSystemService).maySeeUserDirectory();
  }

  private async searchPeople(text: string, delayMs: number): Promise<void> {
    if (!this.maySeePeople) return;
    const found = await this.peopleQuestion.ask(() => this.people.serverBasicSearch(text), {
      delayMs,
    });
    if (!found) return;
    const users = this.people.mergeSearchResult(this.hits.users, found.userIds);
    this.hits = { ...this.hits, users };
  }
}
