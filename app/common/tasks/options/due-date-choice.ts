/*
 * Holds the due day, time, series and reminder of a task while they are being set, and works out
 * what differs from the start. The constructor splits the stored moment into day and time;
 * `dueDate` joins them again, and `changes` compares the result with `before`. Adding or clearing
 * a time also renews an existing reminder, which `setTime` alone does not do.
 */
import dayjs from "dayjs";
import { plain } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import { omit } from "@/base/utils/omit";
import { RecurringEventService } from "@/common/recurrence/recurring-event.service";
import type { Recurrence } from "@/common/recurrence/series";
import { Live } from "@/live";
import { inject } from "@/registry";
import { type ServerDate, type TimeOfDay, toDate, toServerDate } from "@/ui/date/server-date";
import { dueDayOf, isAllDay, toDueDate } from "../due-date";
import type { EditableTask, TaskReminder } from "../task";
import { standardReminder } from "./reminders";

/** When a task is due, while somebody sets it: a day, perhaps a time, and how it repeats. */
export class DueDateChoice extends Live {
  day?: ServerDate;
  time?: TimeOfDay;
  recurring?: Recurrence;
  private reminder?: TaskReminder;
  /** As it would be stored without a change. */
  private readonly before: EditableTask;

  constructor({ dueDate, recurring, reminder }: EditableTask) {
    super();
    this.recurring = recurring;
    this.reminder = reminder;
    if (dueDate) {
      this.day = toServerDate(dueDayOf(dueDate));
      const moment = dayjs(dueDate);
      if (!isAllDay(dueDate)) this.time = { hour: moment.hour(), minute: moment.minute() };
    }
    // Has to come after day and time are set, because it reads the `dueDate` getter. Comparing two
    // values built the same way keeps a mere difference in notation from counting as a change.
    this.before = { dueDate: this.dueDate, recurring: plain(recurring), reminder: plain(reminder) };
  }

  get dueDate(): string | undefined {
    return this.day && toDueDate(dayjs(toDate(this.day)), this.time);
  }

  moveTo(day: ServerDate): void {
    this.day = day;
    const start = dayjs(toDate(day)).format("YYYY-MM-DD");
    // The rule names weekdays or dates of its own, so it has to move along: a weekly "TH" moved to
    // a Monday becomes "MO".
    if (this.recurring)
      this.recurring = inject(RecurringEventService).moveRule(this.recurring, start);
  }

  /** From the next full hour on. */
  addTime(): void {
    this.setTime({ hour: dayjs().add(1, "hour").hour(), minute: 0 });
    this.renewReminder();
  }

  setTime(time: TimeOfDay): void {
    this.time = time;
  }

  clearTime(): void {
    this.time = undefined;
    this.renewReminder();
  }

  /** Only what was set here: others may have set the rest meanwhile. */
  get changes(): EditableTask {
    const { dueDate, before } = this;
    // A task that gets its first due date also gets the standard reminder for it, whatever
    // `reminder` holds.
    const isNew = Boolean(dueDate) && !before.dueDate;
    const reminder = isNew ? standardReminder(isAllDay(dueDate!)) : plain(this.reminder);
    const after: EditableTask = { dueDate, recurring: plain(this.recurring), reminder };
    const fields = Object.keys(after) as (keyof EditableTask)[];
    return omit(after, ...fields.filter((name) => isEqual(after[name], before[name])));
  }

  private renewReminder(): void {
    // A task without reminders stays without them; where there are some, one standard reminder
    // replaces them all.
    if (this.reminder?.times?.length) this.reminder = standardReminder(!this.time);
  }
}
