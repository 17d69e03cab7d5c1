/*
 * Keeps the state of a search that runs in one of two modes. By name, `result` is worked out from
 * the loaded list at each read, and the server is asked as well while that list is incomplete. In
 * advanced mode, the answer for the criteria or for one group is stored and stays until the next
 * one replaces it. Both modes share one `searching` question, so a change of mode has to drop it
 * or ask anew.
 */
import { VlKeyboardService } from "@/base/keyboard/vl-keyboard.service";
import { sortedByName } from "@/base/language/sort-names";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { memberIdsOf } from "@/common/groups/group-people";
import { AdvancedSearch } from "@/common/users/advanced-search";
import { KnownPeople, NOBODY } from "@/common/users/known-people";
import type { UserSearchResult } from "@/common/users/user-search.service";
import { loadUserVisibility } from "@/common/users/user-visibility";
import { Live } from "@/live";
import { inject } from "@/registry";

/** The people who can be chosen: everybody, those whose names a text means, or those of a search. */
export class PeopleFinder extends Live {
  private readonly people = new KnownPeople(true);
  private readonly groups = inject(GroupCacheService);

  searchInput = "";
  isAdvanced = false;
  readonly advanced = new AdvancedSearch(true);
  /** Lists the members of this group, in place of those of a search. */
  groupId = "";

  /**
   * Undefined until an advanced search is answered; `hasAsked` relies on this to tell "nobody
   * found" from "not asked yet".
   */
  private foundByAdvancedSearch?: UserSearchResult;

  /** By name. */
  get result(): UserSearchResult {
    if (this.isAdvanced) return this.foundByAdvancedSearch ?? NOBODY;
    const { everybody } = this.people;
    if (!this.searchInput) return everybody;
    const userIds = this.people.findByName(this.searchInput);
    // Only the ids and their count are replaced; whether more hits exist is still what the loaded
    // list says.
    return { ...everybody, userIds, fullCount: userIds.length };
  }

  get isSearching(): boolean {
    const { searching, loading } = this.people;
    // Loading the whole list does not hold up an advanced search, which does not draw on it.
    return searching.isOpen || (!this.isAdvanced && loading.isOpen);
  }

  get hasFailed(): boolean {
    const { searching, loading } = this.people;
    return searching.hasFailed || (!this.isAdvanced && loading.hasFailed);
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

  async searchByName(text: string, delayMs?: number): Promise<void> {
    this.searchInput = text;
    if (text && this.people.everybody.moreHitsAvailable) {
      // Asks for those whom the loaded list leaves out. With an empty text or a complete list
      // there is nothing to ask, and a question still open for an earlier text is dropped.
      await this.people.searchBeyond(text, delayMs);
    } else this.people.searching.drop();
  }

  async loadAll(): Promise<void> {
    const isAnswered = await this.people.load();
    // Whether more hits exist is known only now, so a text that was typed during loading is looked
    // for again.
    if (isAnswered && !this.isAdvanced) await this.searchByName(this.searchInput);
  }

  toggleMode(): void {
    this.isAdvanced = !this.isAdvanced;
    this.foundByAdvancedSearch = undefined;
    this.groupId = "";
    if (this.isAdvanced) this.people.searching.drop();
    else void this.searchByName(this.searchInput, 0);
  }

  async advancedSearch(): Promise<void> {
    inject(VlKeyboardService).closeKeyboard();
    const find = () =>
      this.groupId
        ? this.membersOf(this.groupId)
        : this.people.findByCriteria(this.advanced.criteria);
    const answer = await this.people.searching.ask(find);
    // Without an answer, what was found before stays listed.
    if (answer) this.foundByAdvancedSearch = answer;
  }

  chooseGroup(groupId: string): Promise<void> {
    this.groupId = groupId;
    return this.advancedSearch();
  }

  retry(): Promise<void> {
    if (this.isAdvanced) return this.advancedSearch();
    // If the list itself could not be loaded, it comes first; `loadAll` then repeats the search
    // for the typed text.
    return this.people.loading.hasFailed ? this.loadAll() : this.searchByName(this.searchInput, 0);
  }

  end(): void {
    this.people.loading.drop();
    this.people.searching.drop();
  }

  private async membersOf(groupId: string): Promise<UserSearchResult> {
    const wrapper = this.groups.getGroupWrapper(groupId);
    const userIds = wrapper ? memberIdsOf(wrapper.group) : [];
    // Members who have left are missing from the answer, so the count is taken from those who were
    // found, not from the group. An unknown group yields no ids and is asked for as an empty list.
    const members = await loadUserVisibility([{ userIds }]);
    const found = members.map(({ user }) => user.id);
    return this.people.merge(found, { ...NOBODY, fullCount: found.length });
  }
}
