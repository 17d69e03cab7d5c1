import { appEvents } from "@/base/events/app-events";
import { VlKeyboardService } from "@/base/keyboard/vl-keyboard.service";
import { LatestQuestion } from "@/base/requests/latest-question";
import { Live } from "@/live";
import { inject } from "@/registry";
import { AdvancedSearch } from "./advanced-search";
import { type UserSearchResult, UserSearchService } from "./user-search.service";
import type { UserWrapper } from "./user-wrapper";

/** How long a text stays as it is before the back end is asked for it. */
const TYPING_PAUSE = 400;

const NOBODY: UserSearchResult = { userIds: [], fullCount: 0, moreHitsAvailable: false };

/**
 * The people of the company. The list as it was loaded the last time is there at once, and what is
 * typed is looked for in it.
 */
export class UserList extends Live {
  private readonly search = inject(UserSearchService);

  searchInput = "";
  advancedSearchActive = false;
  readonly advanced = new AdvancedSearch();

  private everybody = NOBODY;
  private foundByAdvancedSearch?: UserSearchResult;
  /** Who has just been invited is listed alone, until somebody else is looked for. */
  private invited?: UserWrapper;
  /** What the back end says of the typed text. Whom it has found belongs to everybody. */
  private foundByText = NOBODY;

  private readonly loading = new LatestQuestion();
  private readonly searching = new LatestQuestion();

  private stopFollowing?: () => void;

  /** The back end is asked for a typed text where the list is not complete, unless `isOnlyLocal`. */
  constructor(private readonly isOnlyLocal = false) {
    super();
  }

  enter(): void {
    this.stopFollowing = appEvents.on("user:updated", () => this.sortAgain());
    void this.loadAll();
  }

  leave(): void {
    this.stopFollowing?.();
    this.searching.drop();
  }

  /** Who is listed now, by name. */
  get result(): UserSearchResult {
    if (this.invited) return { ...NOBODY, userIds: [this.invited.user.id], fullCount: 1 };
    if (this.advancedSearchActive) return this.foundByAdvancedSearch ?? NOBODY;
    if (!this.searchInput) return this.everybody;
    const userIds = this.search.findAmong(this.everybody.userIds, this.searchInput);
    // Somebody may be meant who was not loaded.
    const moreHitsAvailable = this.isOnlyLocal
      ? this.everybody.moreHitsAvailable
      : this.foundByText.moreHitsAvailable;
    return { ...this.foundByText, userIds, moreHitsAvailable };
  }

  /** The advanced search asks the back end, and need not wait until everybody is there. */
  get searchInProgress(): boolean {
    return this.searching.isOpen || (this.loading.isOpen && !this.advancedSearchActive);
  }

  get hasFailed(): boolean {
    return this.loading.hasFailed || this.searching.hasFailed;
  }

  /** Whether an empty list is the answer to a question. */
  get hasAsked(): boolean {
    return Boolean(this.advancedSearchActive ? this.foundByAdvancedSearch : this.searchInput);
  }

  changeSearchValue(text: string): void {
    this.invited = undefined;
    this.searchInput = text;
    this.foundByText = NOBODY;
    const isLocal = this.isOnlyLocal || !this.everybody.moreHitsAvailable;
    if (text && !isLocal) void this.searchBeyondList(TYPING_PAUSE);
    else this.searching.drop();
  }

  toggleSearchMode(): void {
    this.advancedSearchActive = !this.advancedSearchActive;
    this.foundByAdvancedSearch = undefined;
    this.invited = undefined;
    if (this.advancedSearchActive) this.searching.drop();
    else this.changeSearchValue(this.searchInput);
  }

  /** Answers whether somebody may have been found. */
  async advancedSearch(): Promise<boolean> {
    inject(VlKeyboardService).closeKeyboard();
    let isAnswered = false;
    await this.advanced.form.send(async () => {
      const { criteria } = this.advanced;
      const answer = await this.searching.ask(() => this.search.serverAdvancedSearch(criteria));
      if (!answer) return;
      isAnswered = true;
      const known = this.search.advancedSearchInOwnGroups(criteria);
      this.foundByAdvancedSearch = this.withKnown(known, answer);
    });
    return isAnswered;
  }

  retry(): void {
    if (this.loading.hasFailed) void this.loadAll();
    if (!this.searching.hasFailed) return;
    if (this.advancedSearchActive) void this.advancedSearch();
    else void this.searchBeyondList();
  }

  showInvited(invited: UserWrapper): void {
    this.everybody = this.withKnown([invited.user.id], this.everybody);
    if (this.advancedSearchActive) this.toggleSearchMode();
    this.searchInput = invited.user.lastname ?? "";
    this.invited = invited;
  }

  private async loadAll(): Promise<void> {
    const show = (answer: UserSearchResult) => {
      this.everybody = this.withKnown(this.search.basicSearchInOwnGroups(""), answer);
    };
    const answer = await this.loading.ask(() => this.search.getAllUsers({ onProgress: show }));
    if (!answer) return;
    show(answer);
    if (!this.advancedSearchActive && !this.invited) this.changeSearchValue(this.searchInput);
  }

  private async searchBeyondList(delayMs = 0): Promise<void> {
    const ask = () => this.search.serverBasicSearch(this.searchInput);
    const answer = await this.searching.ask(ask, { delayMs });
    if (!answer) return;
    this.foundByText = answer;
    this.everybody = this.withKnown(answer.userIds, this.everybody);
  }

  /** Names may have changed, and people may have left. */
  private sortAgain(): void {
    if (this.invited?.smallProfile.deleted) this.invited = undefined;
    this.everybody = this.sorted(this.everybody);
    this.foundByAdvancedSearch &&= this.sorted(this.foundByAdvancedSearch);
  }

  private sorted(result: UserSearchResult): UserSearchResult {
    const sorted = this.withKnown([], result);
    const left = result.userIds.length - sorted.userIds.length;
    return { ...sorted, fullCount: result.fullCount - left };
  }

  private withKnown(userIds: string[], result: UserSearchResult): UserSearchResult {
    return { ...result, userIds: this.search.mergeSearchResult(userIds, result.userIds) };
  }
}
