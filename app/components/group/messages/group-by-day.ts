import type { ChatMessage } from "@/common/messages/message";
import { causeOf } from "@/common/messages/system-message";

export interface Day {
  /** Such as 2026-12-1. */
  key: string;
  date: Date;
  /** The first of several messages of one person names the person. */
  rows: { message: ChatMessage; startsGroup: boolean }[];
}

const GROUP_ENDS_AFTER = 5 * 60_000;

export function groupByDay(messages: readonly ChatMessage[]): Day[] {
  const days: Day[] = [];
  let previous: ChatMessage | undefined;
  for (const message of messages) {
    const date = new Date(message.creationDate);
    const key = `${date.getFullYear()}-${date.getMonth() + 1}-${date.getDate()}`;
    let day = days.at(-1);
    // What was never sent stands at the end, on whatever day it was written.
    if (!day || (day.key !== key && date > day.date)) {
      day = { key, date, rows: [] };
      days.push(day);
      previous = undefined;
    }
    const startsGroup =
      !previous ||
      causeOf(previous) !== causeOf(message) ||
      message.creationDate - previous.creationDate > GROUP_ENDS_AFTER;
    day.rows.push({ message, startsGroup });
    previous = message;
  }
  return days;
}
