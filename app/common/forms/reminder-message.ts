/*
 * Finds the reminder with the fewest hours that still covers the time left, and gives its message.
 */
import dayjs, { type ConfigType } from "dayjs";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { inject } from "@/registry";
import type { FormReminder } from "./form";

/** What the reminder says that was due last, now or at another moment. */
export function findCurrentReminderMessage(
  reminder: FormReminder | undefined,
  at?: ConfigType,
): string | undefined {
  // Fractions count: 2.5 hours cut to 2 would make the 2-hour reminder due half an hour early.
  const hoursLeft = dayjs(reminder?.responseDateTimeLimit).diff(at ?? dayjs(), "hour", true);
  const due = reminder?.responseReminders
    ?.toSorted((one, other) => one.hours - other.hours)
    .find(({ hours }) => hours >= hoursLeft);
  return inject(VlLanguageService).getLanguageContentViaContainer(due?.message);
}
