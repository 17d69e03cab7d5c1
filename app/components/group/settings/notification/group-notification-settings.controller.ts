/*
 * Shows two switches for one group, push and e-mail, and saves each by itself when it is turned.
 * On entering, load() fetches the stored settings and puts them into both switches. From then on
 * each switch writes only its own setting, through the function that switchFor() gave it.
 */
import { t } from "@/base/language/texts";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { SavedSwitch } from "@/common/notifications/saved-switch";
import { showStored } from "@/common/notifications/show-stored";
import {
  type GroupNotificationSettings,
  UserNotificationDataService,
} from "@/common/notifications/user-notification-data.service";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";

interface Parameters {
  groupWrapper: GroupWrapper;
  /** Also in builds that leave e-mails out of the settings of a group. */
  alwaysOffersEmail?: boolean;
}

/** Whether the person hears of one group or chat. Opens from its settings, and from the person's own. */
export class GroupNotificationSettingsController extends DialogController<Parameters> {
  private readonly data = inject(UserNotificationDataService);

  readonly wrapper = this.parameters.groupWrapper;
  /**
   * Either one is enough: the caller can ask for the e-mail switch even where the build's
   * configuration leaves it out.
   */
  readonly offersEmail =
    this.parameters.alwaysOffersEmail || BASE_CONFIG.switches.showEmailNotificationSettingsButton;
  /**
   * Both switches read the group's id from wrapper while they are made, so they have to stand
   * below it.
   */
  readonly push = this.switchFor("pushEnabled");
  readonly email = this.switchFor("emailEnabled");

  override beforeEnter(): void {
    void showStored(
      () => this.load(),
      () => this.closeModal(),
    );
  }

  saved(): void {
    inject(NotificationFactory).success(t("common.notification.save_success"));
  }

  /**
   * The name is a key of the stored settings, so one function serves both switches and a misspelt
   * name does not compile.
   */
  private switchFor(name: keyof GroupNotificationSettings): SavedSwitch {
    const { id } = this.wrapper.group;
    return new SavedSwitch((isOn) => this.data.setGroupNotificationSetting(id, name, isOn), {
      errorBody: "groupsettings.notification.body.error.saving_settings",
      errorTitle: "common.notification.title.unexpected_error",
    });
  }

  private async load(): Promise<void> {
    // Both values come from one request. If it fails, neither switch is touched and the rejection
    // goes on to showStored.
    const settings = await this.data.getGroupNotificationSettings(this.wrapper.group.id);
    this.push.isOn = settings.pushEnabled;
    this.email.isOn = settings.emailEnabled;
  }
}
