import { appEvents } from "@/base/events/app-events";
import { VlKeyboardService } from "@/base/keyboard/vl-keyboard.service";
import { Live } from "@/live";
import { inject } from "@/registry";
import { AdvancedSearch } from "./advanced-search";
import { KnownPeople, NOBODY } from "./known-people";
import type { UserSearchResult } from "./user-search.service";
import type { UserWrapper } from "./user-wrapper";

/**
 * The people of the company. The list as it was loaded the last time is there at once, and what is
 * typed is looked for in it.
 */
export class UserList extends Live {
  private readonly people = new KnownPeople();

  searchInput = "";
  advancedSearchActive = false;
  readonly advanced = new AdvancedSearch();

  private foundByAdvancedSearch?: UserSearchResult;
  /** Who has just been invited is listed alone, until somebody else is looked for. */
  private invited?: UserWrapper;
  /** What the back end says of the typed text. Whom it has found belongs to everybody. */
  private foundByText = NOBODY;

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
    this.people.searching.drop();
  }

  /** Who is listed now, by name. */
  get result(): UserSearchResult {
    if (this.invited) return { ...NOBODY, userIds: [this.invited.user.id], fullCount: 1 };
    if (this.advancedSearchActive) return this.foundByAdvancedSearch ?? NOBODY;
    const { everybody } = this.people;
    if (!this.searchInput) return everybody;
    // Somebody may be meant who was not loaded.
    const moreHitsAvailable = this.isOnlyLocal
      ? everybody.moreHitsAvailable
      : this.foundByText.moreHitsAvailable;
    return {
      ...this.foundByText,
      userIds: this.people.findByName(this.searchInput),
      moreHitsAvailable,
    };
  }

  /** The advanced search asks the back end, and need not wait until everybody is there. */
  get searchInProgress(): boolean {
    const { searching, loading } = this.people;
    return searching.isOpen || (loading.isOpen && !this.advancedSearchActive);
  }

  get hasFailed(): boolean {
    return this.people.loading.hasFailed || this.people.searching.hasFailed;
  }

  /** Whether an empty list is the answer to a question. */
  get hasAsked(): boolean {
    return Boolean(this.advancedSearchActive ? this.foundByAdvancedSearch : this.searchInput);
  }

  changeSearchValue(text: string): void {
    this.invited = undefined;
    this.searchInput = text;
    this.foundByText = NOBODY;
    const isLocal = this.isOnlyLocal || !this.people.everybody.moreHitsAvailable;
    if (text && !isLocal) void this.searchBeyondList();
    else this.people.searching.drop();
  }

  toggleSearchMode(): void {
    this.advancedSearchActive = !this.advancedSearchActive;
    this.foundByAdvancedSearch = undefined;
    this.invited = undefined;
    if (this.advancedSearchActive) this.people.searching.drop();
    else this.changeSearchValue(this.searchInput);
  }

  /** Answers whether somebody may have been found. */
  async advancedSearch(): Promise<boolean> {
    inject(VlKeyboardService).closeKeyboard();
    let isAnswered = false;
    await this.advanced.form.send(async () => {
      const { criteria } = this.advanced;
      const ask = () => this.people.findByCriteria(criteria);
      const answer = await this.people.searching.ask(ask);
      if (!answer) return;
      isAnswered = true;
      this.foundByAdvancedSearch = answer;
    });
    return isAnswered;
  }

  retry(): void {
    const { loading, searching } = this.people;
    if (loading.hasFailed) void this.loadAll();
    if (!searching.hasFailed) return;
    if (this.advancedSearchActive) void this.advancedSearch();
    else void this.searchBeyondList(0);
  }

  showInvited(invited: UserWrapper): void {
    this.people.everybody = this.people.merge([invited.user.id], this.people.everybody);
    if (this.advancedSearchActive) this.toggleSearchMode();
    this.searchInput = invited.user.lastname ?? "";
    this.invited = invited;
  }

  private async loadAll(): Promise<void> {
    const isAnswered = await this.people.load();
    if (!isAnswered || this.advancedSearchActive || this.invited) return;
    this.changeSearchValue(this.searchInput);
  }

  private async searchBeyondList(delayMs?: number): Promise<void> {
    const answer = await this.people.searchBeyond(this.searchInput, delayMs);
    if (answer) this.foundByText = answer;
  }

  /** Names may have changed, and people may have left. */
  private sortAgain(): void {
    if (this.invited?.smallProfile.deleted) this.invited = undefined;
    this.people.everybody = this.sorted(this.people.everybody);
    this.foundByAdvancedSearch &&= this.sorted(this.foundByAdvancedSearch);
  }

  private sorted(result: UserSearchResult): UserSearchResult {
    const sorted = this.people.merge([], result);
    const left = result.userIds.length - sorted.userIds.length;
    return { ...sorted, fullCount: result.fullCount - left };
  }
}
