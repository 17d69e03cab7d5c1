/*
 * Loads and saves the push and e-mail settings of one group, and guards the loading of such
 * switches for a dialog. The constructor gives both switches a function that stores their own
 * setting, and load() has to finish before they show what is stored.
 */
import { t } from "@/base/language/texts";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { SavedSwitch, type SwitchWords } from "./saved-switch";
import { UserNotificationDataService } from "./user-notification-data.service";

/** Whether the person hears of one group or chat. */
export class GroupNotificationSwitches {
  private readonly data = inject(UserNotificationDataService);
  readonly push: SavedSwitch;
  readonly email: SavedSwitch;

  constructor(
    private readonly groupId: string,
    words?: SwitchWords,
  ) {
    // Binds the name of the setting first and takes the value later: save("pushEnabled")(false)
    // stores pushEnabled as false for this group.
    const save = (name: "pushEnabled" | "emailEnabled") => (isOn: boolean) =>
      this.data.setGroupNotificationSetting(groupId, name, isOn);
    this.push = new SavedSwitch(save("pushEnabled"), words);
    this.email = new SavedSwitch(save("emailEnabled"), words);
  }

  async load(): Promise<void> {
    const settings = await this.data.getGroupNotificationSettings(this.groupId);
    // Both values come from one answer, so a failed request leaves both switches as they were.
    this.push.isOn = settings.pushEnabled;
    this.email.isOn = settings.emailEnabled;
  }
}

/** Nobody sees switches that don't show what is stored: where that can't be loaded, the dialog closes. */
export async function showStored(
  load: () => Promise<unknown>,
  closeModal: () => void,
): Promise<void> {
  const notifications = inject(NotificationFactory);
  notifications.showWithSpinner(t("common.notification.load_progress"));
  try {
    await load();
    notifications.hide();
  } catch (error) {
    notifications.hide();
    closeModal();
    // The error ends here: the promise resolves after a failed load, too, and callers can't tell
    // from it how the load went.
    inject(ServerErrorService).report(error, "NotificationSettings: Error loading switches");
  }
}
