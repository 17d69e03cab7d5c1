/*
 * Describes the reminders of a task in a short text and lets the person switch them on and off in
 * an action sheet. Reminders are stored as minutes before the due moment, and the tables pair
 * these offsets with texts. Which table is offered depends on whether the task is due for a whole
 * day, while the description searches all three.
 */
import { t, type TextKey } from "@/base/language/texts";
import { inject } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import type { EditableTask, TaskReminder } from "../task";

type Length =
  | "at_due_date"
  | "5_minutes"
  | "10_minutes"
  | "15_minutes"
  | "1_hour"
  | "2_hours"
  | "1_day"
  | "2_days"
  | "1_week"
  | "2_weeks";

const TIMED: [minutes: number, length: Length][] = [
  [0, "at_due_date"],
  [5, "5_minutes"],
  [10, "10_minutes"],
  [15, "15_minutes"],
  [60, "1_hour"],
  [120, "2_hours"],
  [1440, "1_day"],
  [2880, "2_days"],
];

/** Something for a whole day ends at midnight: 15 hours before that it is nine in the morning. */
const ALL_DAY: [minutes: number, length: Length][] = [
  [900, "at_due_date"],
  [2340, "1_day"],
  [3780, "2_days"],
  [10_980, "1_week"],
  [21_060, "2_weeks"],
];

/** Others have set these. */
const FURTHER: [minutes: number, length: Length][] = [
  [10_080, "1_week"],
  [20_160, "2_weeks"],
];

const textOf = (length: Length) =>
  t(`reminder.possible-reminders.reminder.${length}` satisfies TextKey);

export function standardReminder(isAllDay: boolean): TaskReminder {
  return { times: [{ relativeMinutesBefore: isAllDay ? 900 : 0 }] };
}

const minutesOf = (reminder?: TaskReminder) =>
  reminder?.times?.map(({ relativeMinutesBefore }) => relativeMinutesBefore) ?? [];

/** The earliest of them, and how many follow. */
export function describeReminder(reminder?: TaskReminder): string {
  const minutes = minutesOf(reminder);
  // The largest offset is the earliest reminder. Without any, this is -Infinity, which no table
  // contains, so the general label is used.
  const earliest = Math.max(...minutes);
  // No offset occurs in two tables, so their order does not matter for the result.
  const known = [...TIMED, ...ALL_DAY, ...FURTHER].find(([offset]) => offset === earliest);
  const text = known ? textOf(known[1]) : t("common.label.reminders");
  // For 900 and 2340 this gives the text for one day and "+1", joined by a space that does not
  // break.
  return minutes.length > 1 ? `${text}\u00a0+${minutes.length - 1}` : text;
}

/** Each choice adds a reminder or takes it away. Answers nothing where none is made. */
export function editReminder(
  reminder: TaskReminder | undefined,
  isAllDay: boolean,
  event: Event,
): Promise<EditableTask | undefined> {
  const chosen = minutesOf(reminder);
  // Starts from all the chosen offsets, also those without a button in this sheet: with 10080 set
  // and 60 tapped, both are kept.
  const toggled = (minutes: number) =>
    chosen.includes(minutes) ? chosen.filter((one) => one !== minutes) : [...chosen, minutes];
  const none = {
    text: t("reminder.possible-reminders.reminder.no_reminder"),
    isSelected: chosen.length === 0,
    onTap: (): EditableTask => ({ reminder: undefined }),
  };
  const others = (isAllDay ? ALL_DAY : TIMED).map(([minutes, length]) => ({
    text: textOf(length),
    isSelected: chosen.includes(minutes),
    // Taking away the last one answers an empty `times`, while the button for none answers
    // undefined. `minutesOf` reads both as no reminders.
    onTap: (): EditableTask => ({
      reminder: { times: toggled(minutes).map((one) => ({ relativeMinutesBefore: one })) },
    }),
  }));
  return inject(VlActionSheetService).show(
    { title: t("common.label.reminders"), buttons: [none, ...others], position: "down" },
    event,
  );
}
