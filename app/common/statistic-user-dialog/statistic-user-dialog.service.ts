import type { TextKey } from "@/base/language/texts";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";

/** Shows who belongs to something. */
export class StatisticUserDialogService {
  showUsers(userIds: string[], headerTranslationKey: TextKey): void {
    void inject(VlModalService).showUsers({ userIds, headerTranslationKey });
  }
}
