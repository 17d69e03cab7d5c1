/*
 * Builds the switches for notifications by push and email, grouped into sections, and lists the
 * groups that have settings of their own. switchFor makes each global switch and files it under
 * the name of its setting. Entering the dialog fetches the stored settings and hands them to the
 * switches by that name. The daily summary has its own switch and its own requests, outside the
 * map.
 */
import { sortedByName } from "@/base/language/sort-names";
import type { TextKey } from "@/base/language/texts";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { SavedSwitch } from "@/common/notifications/saved-switch";
import { showStored } from "@/common/notifications/show-stored";
import {
  type GlobalNotificationSettings,
  UserNotificationDataService,
} from "@/common/notifications/user-notification-data.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";

/**
 * One topic with two independent switches, one for each way of being told.
 */
interface Section {
  title: TextKey;
  help: TextKey;
  push: SavedSwitch;
  email: SavedSwitch;
  isOffered: boolean;
}

/** What people want to be told of, and by which way. */
export class MySettingsNotificationSettingsController extends DialogController {
  private readonly data = inject(UserNotificationDataService);
  private readonly company = inject(TenantConfigurationService).getTenantProperties();
  /**
   * Read once when the dialog is made, and used both for offering sections and for listing groups.
   */
  private readonly wrappers = inject(GroupCacheService).getGroupWrappers();
  /**
   * Has to stand above sections: fields are set in order, and switchFor already writes to this map
   * while sections is being built.
   */
  private readonly switches = new Map<keyof GlobalNotificationSettings, SavedSwitch>();

  readonly dailyReportAppEnabled = Boolean(this.company.dailyReportAppEnabled);
  readonly dailySummary = new SavedSwitch((isOn) =>
    this.data.setNotificationSettingForDailyReportEmail(isOn),
  );
  /**
   * Sections that are not offered are filtered out at the end, after their switches were made and
   * filed, so these are loaded as well. Forms need one of three company features; a company with
   * surveys alone gets the section. Both group sections appear as soon as there is one group of
   * either kind.
   */
  readonly sections: Section[] = [
    {
      title: "mysettings.notificationsettings.header.label.channel_notification_settings" as const,
      help: "mysettings.notificationsettings.helptext.channels_notification_settings" as const,
      push: this.switchFor("channelArticlePushEnabled"),
      email: this.switchFor("channelArticleEmailEnabled"),
      isOffered: true,
    },
    {
      title: "mysettings.notificationsettings.header.label.form_notification_settings" as const,
      help: "mysettings.notificationsettings.helptext.forms_notification_settings" as const,
      push: this.switchFor("templateFormPushEnabled"),
      email: this.switchFor("templateFormEmailEnabled"),
      isOffered: Boolean(
        this.company.formEnabled || this.company.campaignEnabled || this.company.surveyEnabled,
      ),
    },
    {
      title:
        "mysettings.notificationsettings.header.label.rapid_group_notification_settings" as const,
      help: "mysettings.notificationsettings.helptext.rapid_groups_notification_settings" as const,
      push: this.switchFor("rapidGroupPushEnabled"),
      email: this.switchFor("rapidGroupEmailEnabled"),
      isOffered: this.wrappers.length > 0,
    },
    {
      title: "mysettings.notificationsettings.header.label.group_notification_settings" as const,
      help: "mysettings.notificationsettings.helptext.groups_notification_settings" as const,
      push: this.switchFor("pushEnabled"),
      email: this.switchFor("emailEnabled"),
      isOffered: this.wrappers.length > 0,
    },
  ].filter(({ isOffered }) => isOffered);
  /** Chats have no settings of their own here. */
  readonly groups = sortedByName(
    this.wrappers.filter(({ group }) => !group.rapid),
    ({ displayName }) => displayName,
  );

  override beforeEnter(): void {
    // Both requests run side by side. If one fails, the whole load counts as failed.
    const load = () => Promise.all([this.loadGlobal(), this.loadDailySummary()]);
    void showStored(load, () => this.closeModal());
  }

  openGroup(groupWrapper: GroupWrapper): void {
    void inject(VlModalService).showGroupNotificationSettings({
      groupWrapper,
      alwaysOffersEmail: true,
    });
  }

  /**
   * Ties a switch to one setting for both directions. The one made for "pushEnabled" saves under
   * that name, and loadGlobal later reads settings.pushEnabled into it. A switch made without this
   * method would keep its initial state after loading.
   */
  private switchFor(name: keyof GlobalNotificationSettings): SavedSwitch {
    const made = new SavedSwitch((isOn) => this.data.setGlobalNotificationSetting(name, isOn));
    this.switches.set(name, made);
    return made;
  }

  private async loadGlobal(): Promise<void> {
    // Awaited before the loop, so a failed request leaves all the switches as they were.
    const settings = await this.data.getGlobalNotificationSettings();
    for (const [name, one] of this.switches) one.isOn = settings[name];
  }

  private async loadDailySummary(): Promise<void> {
    const { enabled } = await this.data.getNotificationSettingForDailyReportEmail();
    // Unlike the global settings, this answer has a single flag, so no lookup by name is needed.
    this.dailySummary.isOn = enabled;
  }
}
