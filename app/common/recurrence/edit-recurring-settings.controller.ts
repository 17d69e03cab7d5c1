import dayjs from "dayjs";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { RecurringEventService, type WeekdayMap } from "./recurring-event.service";
import type { Recurrence } from "./series";

interface Parameters {
  recurring?: Recurrence;
  /** When it begins, "YYYY-MM-DD": what the rule does not say yet follows from it. */
  start: string;
}

/** A rule of one's own. When it ends is chosen elsewhere. */
export class EditRecurringSettingsController extends DialogController<Parameters, Recurrence> {
  private readonly rules = inject(RecurringEventService);
  private readonly start = dayjs(this.parameters.start);
  private readonly given = this.parameters.recurring;
  private readonly startWeekday = this.rules.transformIsoWeekdayInWeekday(this.start.day() || 7);

  repeat: Recurrence["repeat"] = this.given?.repeat ?? "daily";
  interval = this.given?.interval || 1;
  weekDays: WeekdayMap = this.rules.transformWeekdaysInWeekdayMap(
    this.given?.weekDays ?? this.startWeekday,
  );
  /** By its place in the month, such as the last Friday, and not by its date. */
  isByPosition = Boolean(this.given?.pos);
  day = this.given?.day ?? this.start.date();
  month = this.given?.month ?? this.start.month() + 1;
  position = this.given?.pos ?? 1;
  weekDay = this.given?.weekDays?.split(",")[0] ?? this.startWeekday;

  /** One day stays chosen. */
  toggle(isoWeekday: number): void {
    const changed = { ...this.weekDays, [isoWeekday]: !this.weekDays[isoWeekday] };
    if (Object.values(changed).some(Boolean)) this.weekDays = changed;
  }

  /** Of a start on the 31st, a shorter month takes its last day: it would never come otherwise. */
  private get dayInMonth(): number {
    return this.start.month(this.month - 1).date();
  }

  done(): void {
    const { repeat, interval, month } = this;
    const isWeekly = repeat === "weekly";
    const place = this.isByPosition
      ? { pos: this.position, weekDays: this.weekDay }
      : { day: repeat === "yearly" ? this.dayInMonth : this.day };
    const weekDays = this.rules.transformWeekdayMapInWeekdays(this.weekDays);
    const rule = { repeat, interval, month, ...(isWeekly ? { weekDays } : place) };
    this.closeModal(this.rules.clearUnnecessaryFields(rule));
  }
}
