/*
 * Lists the given people, first those the app already knows, then all of them once the rest have
 * been looked up. The title takes its number from the parameters, so it does not change while
 * names load.
 */
import { t, type TextKey } from "@/base/language/texts";
import { LatestQuestion } from "@/base/requests/latest-question";
import { makeKnown } from "@/common/users/listed-users";
import { UserSearchService } from "@/common/users/user-search.service";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";

interface ShowUsersParameters {
  userIds: string[];
  headerTranslationKey: TextKey;
}

export class StatisticUserDialogController extends DialogController<ShowUsersParameters> {
  /** By name. */
  userIds = this.knownPeople();
  private readonly naming = new LatestQuestion();

  override beforeEnter(): void {
    void this.nameAll();
  }

  override end(): void {
    this.naming.drop();
    super.end();
  }

  get title(): string {
    const { headerTranslationKey, userIds } = this.parameters;
    // An id that is passed twice counts once.
    return `${t(headerTranslationKey)} ${new Set(userIds).size}`;
  }

  /** Of most companies, the app does not know everybody at first. Who has left still counts, at the end. */
  private async nameAll(): Promise<void> {
    const { userIds } = this.parameters;
    await this.naming.ask(() => makeKnown(userIds));
    // The set keeps first places: known [tom, zoe] and given [gone, tom, zoe] become [tom, zoe,
    // gone].
    this.userIds = [...new Set([...this.knownPeople(), ...userIds])];
  }

  private knownPeople(): string[] {
    return inject(UserSearchService).mergeSearchResult(this.parameters.userIds, []);
  }
}
