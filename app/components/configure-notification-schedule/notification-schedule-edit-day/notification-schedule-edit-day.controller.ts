/*
 * Backs the dialog for one day, which turns an optional span into two switches and some hours, and
 * back again. No span means silence, midnight to midnight means the whole day, and anything else
 * is a limited span. Nothing leaves the dialog before done() puts the three together.
 */
import type { Weekday } from "@/common/users/user";
import { DialogController } from "@/ui/modal/dialog";
import { ALL_DAY, isAllDay, isImpossible, OFFICE_HOURS, type TimeSpan } from "../weekly-times";

interface Day {
  day: Weekday;
  /** Without it, the person hears nothing on that day. */
  span?: TimeSpan;
}

/** When the app may speak to the person on one day of the week. */
export class NotificationScheduleEditDayController extends DialogController<
  Day,
  Pick<Day, "span">
> {
  readonly day = this.parameters.day;
  notificationsActivated = Boolean(this.parameters.span);
  notificationsScheduleForThisDayActivated =
    this.notificationsActivated && !isAllDay(this.parameters.span!);
  /**
   * Silent and whole days have no hours worth showing, so editing begins with 8 to 18.
   */
  span = this.notificationsScheduleForThisDayActivated ? this.parameters.span! : OFFICE_HOURS;

  get hasSpan(): boolean {
    return this.notificationsActivated && this.notificationsScheduleForThisDayActivated;
  }

  get isBlocked(): boolean {
    return this.hasSpan && isImpossible(this.span);
  }

  allowNotifications(areAllowed: boolean): void {
    this.notificationsActivated = areAllowed;
    // Hours entered before are forgotten, so impossible ones do not come back when the day is
    // allowed again.
    if (!areAllowed) this.span = OFFICE_HOURS;
  }

  limitToSpan(isLimited: boolean): void {
    this.notificationsScheduleForThisDayActivated = isLimited;
    if (isLimited) this.span = OFFICE_HOURS;
  }

  done(): void {
    if (this.isBlocked) return;
    const span = this.hasSpan ? this.span : ALL_DAY;
    // The answer is an object even for a silent day, so the caller can tell it from a dialog that
    // was dismissed.
    this.closeModal({ span: this.notificationsActivated ? span : undefined });
  }
}
