import type { LanguageContainer } from "@/base/language/vl-language.service";

export interface ReminderEntry {
  /** How long before the due moment. */
  hours: number;
  message?: LanguageContainer;
}

/** The reminders that can be chosen, by their hours. */
export const REMINDERS = [
  [0, "reminder.possible-reminders.reminder.at_due_date"],
  [1, "reminder.possible-reminders.reminder.1_hour"],
  [2, "reminder.possible-reminders.reminder.2_hours"],
  [4, "reminder.possible-reminders.reminder.4_hours"],
  [24, "reminder.possible-reminders.reminder.1_day"],
  [48, "reminder.possible-reminders.reminder.2_days"],
  [72, "reminder.possible-reminders.reminder.3_days"],
  [120, "reminder.possible-reminders.reminder.5_days"],
] as const;

/** Puts a reminder in the place of another, which has the same number of hours. Earliest first. */
export function replaceReminder(
  reminders: ReminderEntry[],
  former: ReminderEntry | undefined,
  changed: ReminderEntry | undefined,
): ReminderEntry[] {
  const others = reminders.filter(({ hours }) => hours !== former?.hours);
  return inOrder(changed ? [...others, changed] : others);
}

export function inOrder(reminders: ReminderEntry[]): ReminderEntry[] {
  return [...reminders].sort((a, b) => b.hours - a.hours);
}
