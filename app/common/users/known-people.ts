import { LatestQuestion } from "@/base/requests/latest-question";
import { Live } from "@/live";
import { inject } from "@/registry";
import type { UserCriteria } from "./user-data.service";
import { type UserSearchResult, UserSearchService } from "./user-search.service";

/** How long a text stays as it is before the back end is asked for it. */
const TYPING_PAUSE = 400;

export const NOBODY: UserSearchResult = { userIds: [], fullCount: 0, moreHitsAvailable: false };

/**
 * The people of the company, by name. Those of the last time are there at once, and whomever the back end
 * finds besides stays among them.
 */
export class KnownPeople extends Live {
  private readonly search = inject(UserSearchService);

  everybody = NOBODY;
  readonly loading = new LatestQuestion();
  readonly searching = new LatestQuestion();

  constructor(private readonly onlyEnabled = false) {
    super();
  }

  findByName(text: string): string[] {
    return this.search.findAmong(this.everybody.userIds, text);
  }

  /** Answers whether they are as the back end has them now. */
  async load(): Promise<boolean> {
    const show = (answer: UserSearchResult) => {
      const met = this.search.basicSearchInOwnGroups("", this.onlyEnabled);
      this.everybody = this.merge(met, answer);
    };
    const enabled = this.onlyEnabled || undefined;
    const ask = () => this.search.getAllUsers({ enabled, onProgress: show });
    const answer = await this.loading.ask(ask);
    if (answer) show(answer);
    return Boolean(answer);
  }

  /** A large company has more people than were loaded, whom only the back end finds. */
  async searchBeyond(text: string, delayMs = TYPING_PAUSE): Promise<UserSearchResult | undefined> {
    const ask = () => this.search.serverBasicSearch(text, this.onlyEnabled);
    const answer = await this.searching.ask(ask, { delayMs });
    if (answer) this.everybody = this.merge(answer.userIds, this.everybody);
    return answer;
  }

  async findByCriteria(criteria: UserCriteria): Promise<UserSearchResult> {
    const answer = await this.search.serverAdvancedSearch(criteria);
    return this.merge(this.search.advancedSearchInOwnGroups(criteria), answer);
  }

  merge(userIds: string[], result: UserSearchResult): UserSearchResult {
    return { ...result, userIds: this.search.mergeSearchResult(userIds, result.userIds) };
  }
}
