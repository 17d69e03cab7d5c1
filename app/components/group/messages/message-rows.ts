import type { ChatMessage } from "@/common/messages/message";
import { causeOf, isDeleted } from "@/common/messages/system-message";
import { addDays, dayKey } from "@/ui/calendar/days";

export interface Row {
  message: ChatMessage;
  /** The first of several messages of one person names the person. */
  startsGroup: boolean;
  /** Such as 2026-12-01, where a day begins. */
  newDay?: string;
}

const GROUP_ENDS_AFTER = 5 * 60_000;

/** "Created an event" says nothing without the name, and stands on the left for everybody. */
const isNews = (message: ChatMessage) => message.systemMessage && !isDeleted(message);

export function inRows(messages: readonly ChatMessage[]): Row[] {
  let previous: ChatMessage | undefined;
  let dayEnds = -Infinity;
  return messages.map((message) => {
    const time = message.creationDate;
    // What was never sent stands at the end, on whatever day it was written.
    const newDay = time >= dayEnds ? new Date(time) : undefined;
    if (newDay) dayEnds = addDays(newDay, 1).getTime();
    const startsGroup =
      newDay !== undefined ||
      !previous ||
      causeOf(previous) !== causeOf(message) ||
      isNews(previous) !== isNews(message) ||
      time - previous.creationDate > GROUP_ENDS_AFTER;
    previous = message;
    return { message, startsGroup, newDay: newDay && dayKey(newDay) };
  });
}
