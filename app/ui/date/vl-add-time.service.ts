import { t } from "@/base/language/texts";
import { isEqual } from "@/base/utils/is-equal";
import { Config } from "@/config";
import { inject } from "@/registry";
import { calculateDurationInMinutes, correctEnd, moveStart } from "./date-span";
import { VlPickerService } from "./picker/vl-picker.service";
import type { ServerDate, TimeOfDay } from "./server-date";
import type { PossibleEventDate } from "./vl-add-date.service";

const MORNING: TimeOfDay = { hour: 9, minute: 0 };

/**
 * Lets people change start and end of something by the time picker of the device build; in browsers
 * they type times instead. An end that would not come after its start is not taken.
 */
export class VlAddTimeService {
  private readonly pickers = inject(VlPickerService);

  /** The time of one more date on a day that a poll offers. Nothing when there is one at that time. */
  async addTime(datesOfDay: PossibleEventDate[]): Promise<TimeOfDay | undefined> {
    const latest = Math.max(...datesOfDay.map(({ end }) => end.hour ?? -1));
    const free = latest >= 0 && latest < 23 ? { hour: latest + 1, minute: 0 } : MORNING;
    if (Config.IsBuildTargetBrowser) return free;
    const time = await this.pickStart(free);
    return time && !datesOfDay.some(({ date }) => isAt(date, time)) ? time : undefined;
  }

  /** The end moves along. What would be the same as one of the others is not taken. */
  async addOrEditStartTimeForSelectedDate(
    start: ServerDate,
    end?: ServerDate,
    others?: readonly PossibleEventDate[],
  ): Promise<void> {
    const time = await this.pickStart(start);
    if (!time) return;
    const changed = { date: { ...start }, end: { ...(end ?? start) } };
    moveStart(changed.date, changed.end, time);
    correctEnd(changed.date, changed.end);
    if (isOneOf(others, changed)) return;
    Object.assign(start, changed.date);
    if (end) Object.assign(end, changed.end);
  }

  async addOrEditEndTimeForSelectedDate(
    start: ServerDate | undefined,
    end: ServerDate,
    others?: readonly PossibleEventDate[],
  ): Promise<void> {
    const time = await this.pickEnd(end);
    if (!time) return;
    const changed = { ...end, ...time };
    if (start && (!isAfter(changed, start) || isOneOf(others, { date: start, end: changed })))
      return;
    Object.assign(end, time);
  }

  private pickStart(shown: Partial<TimeOfDay>): Promise<TimeOfDay | undefined> {
    return this.pickers.selectTime(timeOf(shown), t("events.timepicker.set_start_time"));
  }

  private pickEnd(shown: Partial<TimeOfDay>): Promise<TimeOfDay | undefined> {
    return this.pickers.selectTime(timeOf(shown), t("events.timepicker.set_end_time"));
  }
}

function timeOf({ hour, minute = 0 }: Partial<TimeOfDay>): TimeOfDay {
  return hour === undefined ? MORNING : { hour, minute };
}

function isAt(date: ServerDate, { hour, minute }: TimeOfDay): boolean {
  return date.hour === hour && date.minute === minute;
}

function isOneOf(others: readonly PossibleEventDate[] = [], { date, end }: PossibleEventDate) {
  return others.some((other) => isEqual(other.date, date) && isEqual(other.end, end));
}

function isAfter(end: ServerDate, start: ServerDate): boolean {
  return calculateDurationInMinutes(start, end) > 0;
}
