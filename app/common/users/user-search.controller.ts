import { LatestQuestion } from "@/base/requests/latest-question";
import { UserService } from "@/base/session/user.service";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { type UserSearchResult, UserSearchService } from "./user-search.service";

const TYPING_PAUSE = 400;

/** What the screen around the search says, and wants to hear. */
export interface UserSearchProps {
  /** The text that is typed in the screen's own field. */
  searchInput?: string;
  /** Leaves the signed-in person out. */
  filterUserHimself?: boolean;
  /** The text has found something else on the screen: that it means nobody is no news then. */
  hasOtherResults?: boolean;
  /** Hears how many are listed after a search, and nothing when there is no text. */
  onSearchResultChanged?: (count?: number) => void;
  /** Without it, a tap opens the chat with the person. */
  onUserClicked?: (userId: string) => void;
}

export class UserSearchController extends Controller {
  private readonly people = inject(UserSearchService);
  private readonly user = inject(UserService);
  private readonly navigation = inject(NavigationService);

  readonly searching = new LatestQuestion();
  result?: UserSearchResult;

  constructor(private readonly props: UserSearchProps) {
    super();
    this.untilEnd(() => this.searching.drop());
  }

  /** Without a pause, for somebody who has waited already. */
  async search(pause = TYPING_PAUSE): Promise<void> {
    const { searchInput: text, onSearchResultChanged } = this.props;
    if (!text) {
      this.searching.drop();
      this.result = undefined;
      onSearchResultChanged?.();
      return;
    }
    const ask = () => this.people.serverBasicSearch(text);
    const answer = await this.searching.ask(ask, { delayMs: pause });
    if (!answer) return;
    this.result = this.listed(answer, text);
    onSearchResultChanged?.(this.result.userIds.length);
  }

  userClicked(userId: string): void {
    if (this.props.onUserClicked) this.props.onUserClicked(userId);
    else void this.navigation.navigateToRapidGroupWithUserId(userId);
  }

  /** Together with those whom the app has met. */
  private listed(answer: UserSearchResult, text: string): UserSearchResult {
    const known = this.people.basicSearchInOwnGroups(text);
    const everybody = this.people.mergeSearchResult(known, answer.userIds);
    const userIds = this.props.filterUserHimself
      ? everybody.filter((id) => id !== this.user.getUserId())
      : everybody;
    const fullCount = answer.fullCount - (everybody.length - userIds.length);
    return { ...answer, userIds, fullCount };
  }
}
