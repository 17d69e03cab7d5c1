/*
 * Shows the notification switches of the one group passed as a parameter, loads their stored
 * values on entering and confirms a save.
 */
import type { Group } from "@/common/groups/group";
import {
  GroupNotificationSwitches,
  showStored,
} from "@/common/notifications/group-notification-switches";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";

export class MySettingsGroupNotificationSettingsController extends DialogController<{
  group: Group;
}> {
  readonly name = this.parameters.group.name;
  readonly switches = new GroupNotificationSwitches(this.parameters.group.id);

  /**
   * Does not wait for the stored values. showStored gets both the loading and a way to close the
   * dialog.
   */
  override beforeEnter(): void {
    void showStored(
      () => this.switches.load(),
      () => this.closeModal(),
    );
  }

  saved(): void {
    inject(NotificationFactory).success();
  }
}
