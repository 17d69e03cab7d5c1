import { VlKeyboardService } from "@/base/keyboard/vl-keyboard.service";
import { sortedByName } from "@/base/language/sort-names";
import { LatestQuestion } from "@/base/requests/latest-question";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { memberIdsOf } from "@/common/groups/group-people";
import { AdvancedSearch } from "@/common/users/advanced-search";
import { type UserSearchResult, UserSearchService } from "@/common/users/user-search.service";
import { loadUserVisibility } from "@/common/users/user-visibility";
import { Live } from "@/live";
import { inject } from "@/registry";

const TYPING_PAUSE = 400;
const NOBODY: UserSearchResult = { userIds: [], fullCount: 0, moreHitsAvailable: false };

/** The people who can be chosen: everybody, those whose names a text means, or those of a search. */
export class PeopleFinder extends Live {
  private readonly search = inject(UserSearchService);
  private readonly groups = inject(GroupCacheService);

  searchInput = "";
  isAdvanced = false;
  readonly advanced = new AdvancedSearch(true);
  /** Lists the members of this group, in place of those of a search. */
  groupId = "";

  private everybody = NOBODY;
  private foundByAdvancedSearch?: UserSearchResult;
  private readonly loading = new LatestQuestion();
  private readonly searching = new LatestQuestion();

  /** By name. */
  get result(): UserSearchResult {
    if (this.isAdvanced) return this.foundByAdvancedSearch ?? NOBODY;
    if (!this.searchInput) return this.everybody;
    const userIds = this.search.findAmong(this.everybody.userIds, this.searchInput);
    return { ...this.everybody, userIds, fullCount: userIds.length };
  }

  get isSearching(): boolean {
    return this.searching.isOpen || (!this.isAdvanced && this.loading.isOpen);
  }

  get hasFailed(): boolean {
    return this.searching.hasFailed || (!this.isAdvanced && this.loading.hasFailed);
  }

  /** Whether an empty list is the answer to a question. */
  get hasAsked(): boolean {
    return Boolean(this.isAdvanced ? this.foundByAdvancedSearch : this.searchInput);
  }

  get ownGroups(): { id: string; name: string }[] {
    const groups = this.groups
      .getGroupWrappers()
      .filter(({ group }) => !group.rapid)
      .map(({ group, displayName }) => ({ id: group.id, name: displayName }));
    return sortedByName(groups, ({ name }) => name);
  }

  /** A large company has more people than the list, whom only the back end finds. */
  async searchByName(text: string, delayMs = TYPING_PAUSE): Promise<void> {
    this.searchInput = text;
    if (!text || !this.everybody.moreHitsAvailable) return this.searching.drop();
    const ask = () => this.search.serverBasicSearch(text, true);
    const answer = await this.searching.ask(ask, { delayMs });
    if (answer) this.everybody = this.withKnown(answer.userIds, this.everybody);
  }

  async loadAll(): Promise<void> {
    const show = (answer: UserSearchResult) => {
      const met = this.search.basicSearchInOwnGroups("", true);
      this.everybody = this.withKnown(met, answer);
    };
    const ask = () => this.search.getAllUsers({ enabled: true, onProgress: show });
    const answer = await this.loading.ask(ask);
    if (!answer) return;
    show(answer);
    if (!this.isAdvanced) await this.searchByName(this.searchInput);
  }

  toggleMode(): void {
    this.isAdvanced = !this.isAdvanced;
    this.foundByAdvancedSearch = undefined;
    this.groupId = "";
    if (this.isAdvanced) this.searching.drop();
    else void this.searchByName(this.searchInput, 0);
  }

  async advancedSearch(): Promise<void> {
    inject(VlKeyboardService).closeKeyboard();
    const find = this.groupId ? () => this.membersOf(this.groupId) : () => this.findByCriteria();
    const answer = await this.searching.ask(find);
    if (answer) this.foundByAdvancedSearch = answer;
  }

  chooseGroup(groupId: string): Promise<void> {
    this.groupId = groupId;
    return this.advancedSearch();
  }

  retry(): Promise<void> {
    if (this.isAdvanced) return this.advancedSearch();
    return this.loading.hasFailed ? this.loadAll() : this.searchByName(this.searchInput, 0);
  }

  end(): void {
    this.loading.drop();
    this.searching.drop();
  }

  private async findByCriteria(): Promise<UserSearchResult> {
    const { criteria } = this.advanced;
    const answer = await this.search.serverAdvancedSearch(criteria);
    return this.withKnown(this.search.advancedSearchInOwnGroups(criteria), answer);
  }

  private async membersOf(groupId: string): Promise<UserSearchResult> {
    const wrapper = this.groups.getGroupWrapper(groupId);
    const userIds = wrapper ? memberIdsOf(wrapper.group) : [];
    const members = await loadUserVisibility([{ userIds }]);
    const found = members.map(({ user }) => user.id);
    return this.withKnown(found, { ...NOBODY, fullCount: found.length });
  }

  private withKnown(userIds: string[], result: UserSearchResult): UserSearchResult {
    return { ...result, userIds: this.search.mergeSearchResult(userIds, result.userIds) };
  }
}
