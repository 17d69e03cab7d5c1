import type { TextKey } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";

/** Shows who belongs to something. */
export class StatisticUserDialogService {
  showUsers(userIds: string[], headerTranslationKey: TextKey): void {
    inject(VlModalService)
      .showUsers({ userIds, headerTranslationKey, modalId: "modal-read-statistic" })
      .catch((error: unknown) =>
        vlRemoteLogger.error("StatisticUserDialogService: Error showing users", error),
      );
  }
}
