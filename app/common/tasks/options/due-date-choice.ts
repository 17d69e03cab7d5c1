import dayjs from "dayjs";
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
  private readonly hadDay: boolean;

  constructor({ dueDate, recurring, reminder }: EditableTask) {
    super();
    this.hadDay = Boolean(dueDate);
    this.recurring = recurring;
    this.reminder = reminder;
    if (!dueDate) return;
    this.day = toServerDate(dueDayOf(dueDate));
    const moment = dayjs(dueDate);
    if (!isAllDay(dueDate)) this.time = { hour: moment.hour(), minute: moment.minute() };
  }

  get dueDate(): string | undefined {
    return this.day && toDueDate(dayjs(toDate(this.day)), this.time);
  }

  moveTo(day: ServerDate): void {
    this.day = day;
    const start = dayjs(toDate(day)).format("YYYY-MM-DD");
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

  get changes(): EditableTask {
    const { dueDate, recurring } = this;
    const isNew = Boolean(dueDate) && !this.hadDay;
    const reminder = isNew ? standardReminder(isAllDay(dueDate!)) : this.reminder;
    return { dueDate, recurring, reminder };
  }

  private renewReminder(): void {
    if (this.reminder?.times?.length) this.reminder = standardReminder(!this.time);
  }
}
