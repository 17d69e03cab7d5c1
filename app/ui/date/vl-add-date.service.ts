import { inject } from "@/registry";
import { moveEndDateRelativeToDuration } from "./date-span";
import { VlPickerService } from "./picker/vl-picker.service";
import { isSameDay, type ServerDate } from "./server-date";

/** A day, or a time of a day, that a poll offers. Polls add what people have voted. */
export interface PossibleEventDate {
  id?: string;
  date: ServerDate;
  end: ServerDate;
}

type NewEventDate = Omit<PossibleEventDate, "end"> & Partial<PossibleEventDate>;

/** The dates that a poll offers: every change answers the new list, in order. */
export class VlAddDateService {
  private readonly pickers = inject(VlPickerService);

  /** Lets the person mark the days. A day that stays marked keeps its dates; another has none left. */
  async addDate(dates: PossibleEventDate[], event?: Event): Promise<PossibleEventDate[]> {
    const marked = dates.map(({ date }) => date);
    const days = uniqueDays(await this.pickers.selectDates(marked, event));
    return inOrder(
      days.flatMap(({ year, month, day }) => {
        const date = { year, month, day };
        const present = this.getPossibleEventDateListForDay(dates, date);
        return present.length > 0 ? present : [{ date }];
      }),
    );
  }

  /** Without an end, it lasts an hour or its one day. */
  addNewDate(dates: PossibleEventDate[], newDate: NewEventDate): PossibleEventDate[] {
    return inOrder([...dates, newDate]);
  }

  getPossibleEventDateListForDay(dates: PossibleEventDate[], day: ServerDate): PossibleEventDate[] {
    return dates.filter(({ date }) => isSameDay(date, day));
  }
}

function uniqueDays(dates: ServerDate[]): ServerDate[] {
  return dates.filter((date, index) => dates.findIndex((day) => isSameDay(day, date)) === index);
}

/** On one day, whole days come after the times. */
function inOrder(dates: NewEventDate[]): PossibleEventDate[] {
  const position = ({ year, month, day, hour, minute }: ServerDate) =>
    hour === undefined
      ? Date.UTC(year, month, day, 23, 59, 59)
      : Date.UTC(year, month, day, hour, minute);
  return dates
    .map((entry) => Object.assign(entry, { end: entry.end ?? defaultEnd(entry.date) }))
    .sort((a, b) => position(a.date) - position(b.date));
}

function defaultEnd(date: ServerDate): ServerDate {
  const end = { ...date };
  moveEndDateRelativeToDuration(date, end, 60);
  return end;
}
