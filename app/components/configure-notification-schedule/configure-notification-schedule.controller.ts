/*
 * Keeps a weekly schedule in two forms and saves it without being told to. In the simple form the
 * days and one span are edited and the week is worked out from them; in the extended form the week
 * itself is edited. Simple changes wait for a delay that each further one restarts, while edits of
 * a single day are sent at once. Before sending, save() asks for the user again and merges: what
 * differs from the week last known here was changed here, and the rest is taken from the store.
 * Closing sends what is still waiting or was never answered.
 */
import { withinSentence } from "@/base/language/numbers";
import { t, type TextKey } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { OwnPresenceService } from "@/common/users/own-presence.service";
import type { PresenceSchedule, Weekday } from "@/common/users/user";
import { UserCacheService } from "@/common/users/user-cache.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import {
  ALWAYS,
  DAYS,
  isImpossible,
  isSameWeek,
  mergeSchedules,
  OFFICE_HOURS,
  readSchedule,
  simpleSchedule,
  type TimeSpan,
  WORKDAYS,
} from "./weekly-times";

/** People change several things in a row. */
const SAVE_DELAY = 2000;

/** When the app may speak to the person: at the same hours on some days or, extended, day by day. */
export class ConfigureNotificationScheduleController extends DialogController {
  private readonly user = inject(UserService);
  private readonly users = inject(UserCacheService);
  private readonly modals = inject(VlModalService);
  private readonly popups = inject(VlPopupService);

  isLoaded = false;
  notificationScheduleActive = false;
  expertInputMode = false;
  days: Weekday[] = [];
  span: TimeSpan = OFFICE_HOURS;
  userSchedule: PresenceSchedule = ALWAYS;
  /** What was set when the schedule was switched off. */
  private before?: { days: Weekday[]; userSchedule: PresenceSchedule };
  private waiting?: ReturnType<typeof setTimeout>;
  /** As it was read or saved here last. */
  private known: PresenceSchedule = ALWAYS;
  /** Sent without an answer: it may have arrived or not. */
  private unanswered?: PresenceSchedule;

  override async beforeEnter(): Promise<void> {
    try {
      await this.users.getCurrentUser(true);
      this.readStored();
      this.isLoaded = true;
    } catch (error) {
      // If the dialog has ended meanwhile, there is nothing left to close and nobody to tell.
      if (this.hasEnded) return;
      this.closeModal();
      const text = "ConfigureNotificationScheduleController: Error loading user";
      inject(ServerErrorService).report(error, text);
    }
  }

  get errorEndDateAfterStartDate(): boolean {
    // In the extended form the span is not what gets saved, so it cannot be wrong there.
    return this.notificationScheduleActive && !this.expertInputMode && isImpossible(this.span);
  }

  get namesOfDays(): string {
    // Names after the first stand in the middle of the text and get the form for that. Without
    // days the result is an empty text.
    const [first = "", ...others] = this.days.map(nameOfDay);
    return [first, ...others.map(withinSentence)].join(", ");
  }

  switchSchedule(isActive: boolean): void {
    if (isActive) {
      this.notificationScheduleActive = true;
      // The days have to be set before the next line, because the simple week is worked out from
      // them. The span needs no remembering, since switching does not touch it.
      this.days = this.before?.days ?? WORKDAYS;
      this.userSchedule = this.before?.userSchedule ?? this.simple;
    } else {
      // Has to come first: two lines on, the week is replaced by whole days on all days.
      this.before = { days: this.days, userSchedule: this.userSchedule };
      this.notificationScheduleActive = false;
      this.userSchedule = this.simple;
    }
    if (this.expertInputMode) void this.save(this.userSchedule);
    else this.saveSoon();
  }

  async chooseDays(): Promise<void> {
    const selectOptions = DAYS.map((day) => ({
      value: day,
      description: nameOfDay(day),
      isChecked: this.days.includes(day),
    }));
    const chosen = await this.modals.showMultiSelect({ selectOptions });
    if (!chosen) return;
    // Goes through the days of the week and not through the answer, so the order from Monday to
    // Sunday holds however the answer is sorted.
    this.days = DAYS.filter((day) => chosen.some((one) => one.value === day && one.isChecked));
    // Without days the simple form counts as switched off, which is stored as whole days all week
    // and not as silence.
    if (this.days.length === 0) this.notificationScheduleActive = false;
    this.saveSoon();
  }

  changeSpan(part: Partial<TimeSpan>): void {
    // A new object, because the span may be the shared office hours, which must not change for
    // others.
    this.span = { ...this.span, ...part };
    this.saveSoon();
  }

  activateExtendedMode(): void {
    // The extended form begins with what the simple one shows, including changes that still wait
    // to be saved.
    this.userSchedule = this.simple;
    this.expertInputMode = true;
  }

  async activateSimpleMode(): Promise<void> {
    const keepsAll = isSameWeek(this.simple, this.userSchedule);
    const mayChange =
      keepsAll ||
      (await this.popups.confirm(
        t("notification-schedule.extended-mode.notification.title.really_switch_to_simple_mode"),
        t("notification-schedule.extended-mode.notification.body.really_switch_to_simple_mode"),
        t("common.button.yes_change"),
      ));
    if (!mayChange) return;
    this.readStored();
    // Has to follow readStored(), which sets this by the stored week and may have turned it on
    // again. If Monday has 9 to 17 and Tuesday 10 to 16, the simple form now shows 9 to 17 for
    // both; this is sent with the next change or on closing.
    this.expertInputMode = false;
  }

  async editDay(day: Weekday): Promise<void> {
    const span = this.userSchedule[day] ?? undefined;
    const answer = await this.modals.showNotificationScheduleEditDay({ day, span });
    if (!answer) return;
    // A missing span is the answer for a silent day and is kept as null.
    this.userSchedule = { ...this.userSchedule, [day]: answer.span ?? null };
    void this.save(this.userSchedule);
  }

  override async cancel(): Promise<void> {
    if (this.errorEndDateAfterStartDate) {
      const mayClose = await this.popups.confirm(
        t("notification-schedule.form-error.notification.title.really_close_without_saving"),
        t("notification-schedule.form-error.notification.body.really_close_without_saving"),
        t("common.button.yes_close"),
      );
      if (!mayClose) return;
    } else if (this.isLoaded) {
      // The lines below decide at once what the timer would have decided later.
      clearTimeout(this.waiting);
      const shown = this.expertInputMode ? this.userSchedule : this.simple;
      if (this.unanswered || !isSameWeek(shown, this.known)) void this.save(shown);
    }
    this.closeModal();
  }

  private get stored(): PresenceSchedule {
    const schedule = plain(this.users.currentUser)?.user.presence?.schedule;
    // A missing or empty schedule sets no limits and is read as whole days all week.
    return schedule && Object.keys(schedule).length > 0 ? schedule : ALWAYS;
  }

  private get simple(): PresenceSchedule {
    const { notificationScheduleActive: isActive, days, span } = this;
    // The stored week goes in too, because it may hold keys other than the days, and these have to
    // be ended by null.
    return simpleSchedule(this.stored, { isActive, days, span });
  }

  private readStored(): void {
    const { isActive, isExtended, days, span } = readSchedule(this.stored);
    this.notificationScheduleActive = isActive;
    this.expertInputMode = isExtended;
    // A week without any hours has no simple form. Whoever wants one begins anew.
    this.days = days.length > 0 ? days : WORKDAYS;
    // Without limited hours the store names no span, and the one shown before stays, at first 8 to
    // 18.
    this.span = span ?? this.span;
    // The record itself follows what is set elsewhere.
    this.userSchedule = this.known = structuredClone(plain(this.stored));
  }

  /** Also after the dialog has closed, but not for the next person. */
  private saveSoon(): void {
    clearTimeout(this.waiting);
    const { signInNumber } = this.user;
    this.waiting = setTimeout(() => {
      // Asked when the time is up and not when the change is made, so hours put right within the
      // delay are still saved.
      const mayBeSaved = !this.errorEndDateAfterStartDate;
      if (mayBeSaved && signInNumber === this.user.signInNumber) void this.save(this.simple);
    }, SAVE_DELAY);
  }

  private async save(schedule: PresenceSchedule): Promise<void> {
    clearTimeout(this.waiting);
    // Taken before the first await, because another save or readStored() may change what is known
    // in the meantime.
    const [before, after] = [plain(this.known), plain(schedule)];
    try {
      // Without an answer, what is known has to do.
      await this.users.getCurrentUser(true).catch(() => undefined);
      const { unanswered } = this;
      // If the store holds the unanswered week, that is what the change has to be compared with.
      // Say 9 to 17 was known, switching off got no answer but arrived, and the person switches on
      // again: compared with the known week nothing would have changed, and the store would stay
      // off.
      const hasArrived = unanswered && isSameWeek(this.stored, unanswered);
      const merged = mergeSchedules(this.stored, hasArrived ? unanswered : before, after);
      // Set before sending and cleared only after an answer, so a failure leaves it standing for
      // the next save.
      this.unanswered = merged;
      await inject(OwnPresenceService).savePresenceSchedule(merged);
      this.unanswered = undefined;
      // Not the merged week: the dialog does not show what came from elsewhere. If a Sunday added
      // there counted as known, its absence here would look like a removal at the next save.
      this.known = schedule;
    } catch (error) {
      const text = "ConfigureNotificationScheduleController: Error saving";
      inject(ServerErrorService).report(error, text);
    }
  }
}

export function nameOfDay(day: Weekday): string {
  return t(`common.label.weekday.${day}` as TextKey);
}
