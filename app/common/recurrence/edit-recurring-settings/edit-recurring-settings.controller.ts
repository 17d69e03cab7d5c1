/*
 * Lets somebody put together a repeat rule in a dialog and hands it back as a Recurrence. The
 * fields are filled once, from the given rule and the start date; done() builds a new rule from
 * them and closes the dialog with it. RecurringEventService translates the weekdays and drops what
 * the chosen kind has no use for. An end of the given rule is not handed back.
 */
import dayjs, { type ConfigType } from "dayjs";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { RecurringEventService, type WeekdayMap } from "../recurring-event.service";
import { type Recurrence, WEEK_DAYS } from "../series";

interface Parameters {
  recurring?: Recurrence;
  /** Of the thing that repeats. */
  startDate?: ConfigType;
}

/** A rule of somebody's own: every so many days, weeks, months or years, and on which days of them. */
export class EditRecurringSettingsController extends DialogController<Parameters, Recurrence> {
  private readonly rules = inject(RecurringEventService);
  private readonly start = dayjs(this.parameters.startDate ?? new Date(2024, 0, 1));
  private readonly given = this.parameters.recurring;
  /**
   * dayjs counts Sunday as 0, but WEEK_DAYS ends with it: (0 + 6) % 7 = 6.
   */
  private readonly startDay = WEEK_DAYS[(this.start.day() + 6) % 7]!;

  repeat: Recurrence["repeat"] = this.given?.repeat ?? "daily";
  interval = this.given?.interval || 1;
  /** The third Tuesday, and not the 15th. */
  isByPosition = Boolean(this.given?.pos);
  day = this.start.date();
  month = this.start.month() + 1;
  position = this.given?.pos ?? 1;
  weekDay = this.given?.weekDays?.split(",")[0] ?? this.startDay;
  weekDays: WeekdayMap = this.rules.transformWeekdaysInWeekdayMap(
    this.given?.weekDays ?? this.startDay,
  );

  /** One day remains. */
  toggleWeekDay(isoWeekday: number): void {
    const chosen = Object.keys(this.weekDays).filter((day) => this.weekDays[Number(day)]);
    // Without this, a weekly rule could be left with no weekday.
    if (this.weekDays[isoWeekday] && chosen.length === 1) return;
    this.weekDays[isoWeekday] = !this.weekDays[isoWeekday];
  }

  done(): void {
    const { repeat, isByPosition, position, weekDay, month } = this;
    // 2.6 becomes 3. A result outside 1 to 999 is left out below, and the service reads a missing
    // interval as 1.
    const interval = Math.round(this.interval);
    const isWeekly = repeat === "weekly";
    // In clearUnnecessaryFields a day wins over a position, so `day` has to be undefined for the
    // position to survive.
    const rule = this.rules.clearUnnecessaryFields({
      repeat,
      interval: interval >= 1 && interval <= 999 ? interval : undefined,
      weekDays: isWeekly ? this.rules.transformWeekdayMapInWeekdays(this.weekDays) : weekDay,
      day: isByPosition ? undefined : this.day,
      pos: isByPosition ? position : undefined,
      month,
    });
    this.closeModal(rule);
  }
}
