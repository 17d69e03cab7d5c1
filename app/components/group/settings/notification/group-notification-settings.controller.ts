import { t } from "@/base/language/texts";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import {
  GroupNotificationSwitches,
  showStored,
} from "@/common/notifications/group-notification-switches";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";

/** Opens from the settings of a group or chat. */
export class GroupNotificationSettingsController extends DialogController<{
  groupWrapper: GroupWrapper;
}> {
  readonly wrapper = this.parameters.groupWrapper;
  readonly offersEmail = BASE_CONFIG.switches.showEmailNotificationSettingsButton;
  readonly switches = new GroupNotificationSwitches(this.wrapper.group.id, {
    errorBody: "groupsettings.notification.body.error.saving_settings",
    errorTitle: "common.notification.title.unexpected_error",
  });

  override beforeEnter(): void {
    void showStored(
      () => this.switches.load(),
      () => this.closeModal(),
    );
  }

  saved(): void {
    inject(NotificationFactory).success(t("common.notification.save_success"));
  }
}
