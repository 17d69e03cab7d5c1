import type { TextKey } from "@/base/language/texts";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import type { ReadStatistics } from "./read-statistics.controller";

/** Shows the people who have to do with something. */
export class StatisticUserDialogService {
  private readonly modals = inject(VlModalService);

  showUsers(userIds: string[], headerTranslationKey: TextKey): void {
    void this.modals.showUsers({ userIds, headerTranslationKey });
  }

  /** Also says who has not read it yet. */
  showReadStatistics(statistics: ReadStatistics): void {
    void this.modals.showReadStatistics(statistics);
  }
}
