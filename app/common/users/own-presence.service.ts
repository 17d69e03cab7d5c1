/*
 * Lets the signed-in person pause notifications, end a pause or open the schedule dialog from one
 * action sheet. A tap yields a function that does the work, and carryOut calls it once the sheet
 * has answered. A pause or its end goes to the back end first and into the user cache after that,
 * so a failed request leaves the cached record as it was. The text a change resolves to becomes
 * the success message; undefined means there is nothing to tell.
 */
import { mdiWeatherNight, mdiWeatherSunny } from "@quasar/extras/mdi-v7";
import dayjs, { type Dayjs } from "dayjs";
import { appEvents } from "@/base/events/app-events";
import { Markup } from "@/base/language/markup";
import { t, tMarkup } from "@/base/language/texts";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { offered } from "@/ui/action-sheet/open-sheet";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { PresenceSchedule } from "./user";
import { UserCacheService } from "./user-cache.service";
import { UserDataService } from "./user-data.service";
import type { UserWrapper } from "./user-wrapper";

/** Answers what to say of it. */
type Change = () => Promise<string | undefined>;

/** When the signed-in person is to be left alone. */
export class OwnPresenceService {
  private readonly data = inject(UserDataService);
  private readonly sheets = inject(VlActionSheetService);
  private readonly modals = inject(VlModalService);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);
  private readonly dates = inject(VlDateFormatService);
  private get users() {
    return inject(UserCacheService);
  }

  /** Offers to pause notifications for some time and, to who is absent, to be there again. */
  async showNotificationSettingsActionSheet(event: Event): Promise<void> {
    const absentUntil = this.users.currentUser?.smallProfile.userAbsentAsISOString;
    // The tap hands the change back without calling it, so no request has begun while the sheet is
    // still open.
    const pauses = this.pauses().map(([text, change]) => ({ text, onTap: () => change }));
    const end = {
      text: t("notification-settings.label.presence-pause.reactivate"),
      isNegative: true,
      onTap: () => () => this.endPause(),
    };
    const schedule = {
      text: t("notification-settings.label.presence-pause.configure-notification-schedule"),
      // The void makes this change resolve to undefined without waiting for the dialog, so no
      // success message follows.
      onTap: () => async () => void this.modals.showConfigureNotificationSchedule(),
    };
    const buttons = offered([absentUntil ? end : undefined, ...pauses, schedule]);
    const change = await this.sheets.show({ ...this.title(absentUntil), buttons }, event);
    if (!change) return;
    // Has to come before the change: the schedule and the custom time open a modal of their own,
    // which would otherwise be told to close as well.
    appEvents.emit("close-all-modals");
    await this.carryOut(change);
  }

  /** Rejects when it fails: the dialog of the schedule says so. */
  async savePresenceSchedule(schedule: PresenceSchedule): Promise<UserWrapper> {
    return this.users.take(await this.data.savePresenceSchedule(schedule));
  }

  private title(absentUntil?: string) {
    if (!absentUntil) {
      const title = tMarkup(
        "notification-settings.actionsheet.presence-pause.title.pause-inactive",
      );
      return { title, titleIcon: mdiWeatherSunny };
    }
    const wish = tMarkup(
      "notification-settings.actionsheet.presence-pause.title.pause-active.part1",
    );
    const end = tMarkup(
      "notification-settings.actionsheet.presence-pause.title.pause-active.part2",
      { until: this.dates.formatAsCalendarWithTime(absentUntil) },
    );
    const title = new Markup(`<strong>${wish.html}</strong><br><em>${end.html}</em>`);
    return { title, titleIcon: mdiWeatherNight };
  }

  private pauses(): [text: string, Change][] {
    // The clock is read when the change runs, not when the sheet is built: 30 minutes tapped at
    // 10:05 end at 10:35, even if the sheet was opened at 10:00.
    const lasting = (minutes: number) => () => this.pauseUntil(dayjs().add(minutes, "minute"));
    return [
      [t("notification-settings.label.presence-pause.30minutes"), lasting(30)],
      [t("notification-settings.label.presence-pause.1hour"), lasting(60)],
      [t("notification-settings.label.presence-pause.2hours"), lasting(120)],
      [t("notification-settings.label.presence-pause.4hours"), lasting(240)],
      [
        t("notification-settings.label.presence-pause.until_tomorrow"),
        () => this.pauseUntil(startOfTomorrow()),
      ],
      [t("notification-settings.label.presence-pause.custom"), () => this.pauseUntilChosenTime()],
    ];
  }

  private async pauseUntil(moment: Dayjs): Promise<string> {
    const record = await this.data.setPresencePause(moment.toISOString());
    // Taking the record comes first, as the text needs the end of the absence that the cache works
    // out, which can lie later than the moment asked for.
    const { userAbsentAsISOString } = this.users.take(record).smallProfile;
    // Where the pause ends, the schedule may go on.
    const until = this.dates.formatAsCalendarWithTime(userAbsentAsISOString);
    return t("notification-settings.label.presence-pause.paused", { until });
  }

  private async pauseUntilChosenTime(): Promise<string | undefined> {
    const now = dayjs();
    // Proposes the next full hour: opened at 10:20, the dialog starts at 11:00.
    const chosen = await this.modals.showChooseCustomTimeRange({
      titleAsTranslationKey: "notification-settings.label.presence-pause.pause_notifications_until",
      startDate: now.add(1, "hour").startOf("hour"),
      minDateOfStartDate: now,
      maxDateOfStartDate: now.add(2, "year"),
      showTimePicker: true,
    });
    // A dismissed dialog gives undefined, and so does a time that passed while it was open: 10:05,
    // confirmed at 10:06, pauses nothing. Hence the fresh clock instead of now.
    return chosen?.startDate.isAfter(dayjs()) ? this.pauseUntil(chosen.startDate) : undefined;
  }

  private async endPause(): Promise<string> {
    await this.data.removePresencePause();
    // The answer to the removal is not used, so the known record is changed by hand here, whereas
    // pauseUntil takes the one that the back end returns.
    const { id, presence } = (await this.users.getCurrentUser()).user;
    // Else the schedule would make the person absent again at once.
    const availableUntil = startOfTomorrow().toISOString();
    // Stays undefined for somebody without a schedule; otherwise a copy, which leaves the cached
    // schedule object untouched.
    const schedule = presence?.schedule && { ...presence.schedule, availableUntil };
    this.users.noteChange(id, { presence: { ...presence, schedule, pause: undefined } });
    return t("notification-settings.label.presence-pause.pause_removed");
  }

  private async carryOut(change: Change): Promise<void> {
    // The failure has gone through told by the time it is caught, so the catch just keeps the
    // sheet's caller from rejecting and leaves no outcome to announce.
    const outcome = await this.serverErrors
      .told("UserCacheService: Error changing presence pause", change())
      .catch(() => undefined);
    if (outcome) this.notifications.successWithLongShowTime(outcome);
  }
}

function startOfTomorrow(): Dayjs {
  // Midnight in the device's time zone: both 00:10 and 23:50 on the 22nd give 00:00 on the 23rd.
  return dayjs().add(1, "day").startOf("day");
}
