import type { ChatMessage } from "@/common/messages/message";
import { causeOf, isDeleted } from "@/common/messages/system-message";

export interface Row {
  message: ChatMessage;
  /** The first of several messages of one person names the person. */
  startsGroup: boolean;
  /** Such as 2026-12-1, where a day begins. */
  newDay?: string;
}

const GROUP_ENDS_AFTER = 5 * 60_000;

/** "Created an event" says nothing without the name, and stands on the left for everybody. */
const isNews = (message: ChatMessage) => message.systemMessage && !isDeleted(message);

export function inRows(messages: readonly ChatMessage[]): Row[] {
  let previous: ChatMessage | undefined;
  let day: { key: string; time: number } | undefined;
  return messages.map((message) => {
    const time = message.creationDate;
    const date = new Date(time);
    const key = `${date.getFullYear()}-${date.getMonth() + 1}-${date.getDate()}`;
    // What was never sent stands at the end, on whatever day it was written.
    const isNewDay = !day || (day.key !== key && time > day.time);
    if (isNewDay) day = { key, time };
    const startsGroup =
      isNewDay ||
      !previous ||
      causeOf(previous) !== causeOf(message) ||
      isNews(previous) !== isNews(message) ||
      time - previous.creationDate > GROUP_ENDS_AFTER;
    previous = message;
    return { message, startsGroup, newDay: isNewDay ? key : undefined };
  });
}
