import { t, type TextKey } from "@/base/language/texts";
import { UserSearchService } from "@/common/users/user-search.service";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";

export interface ShowUsersParameters {
  userIds: string[];
  headerTranslationKey: TextKey;
}

export class StatisticUserDialogController extends DialogController<ShowUsersParameters> {
  /** By name. */
  readonly userIds = inject(UserSearchService).mergeSearchResult(this.parameters.userIds, []);

  get title(): string {
    return `${t(this.parameters.headerTranslationKey)} ${this.userIds.length}`;
  }
}
