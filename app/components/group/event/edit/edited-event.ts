/*
 * Holds the working copy of an event or poll and turns it into what is saved. An event that comes
 * in, at the start, for merging or as a newer state to follow, first passes through complete, so
 * that the editor finds options, ends and lists, and both sides of a comparison have the same
 * shape. On the way out, laidOver corrects the ends, puts the dates in order and strips the
 * tempIds, which serve only while editing.
 */
import dayjs from "dayjs";
import { EditedRecord } from "@/base/records/edited-record";
import { plain } from "@/base/storage/stored-entry";
import { omit } from "@/base/utils/omit";
import { datesInOrder, endOf } from "@/common/group-events/event-dates";
import type { EventOptions, GroupEvent } from "@/common/group-events/group-event";
import { BASE_CONFIG } from "@/config";
import { correctEnd } from "@/ui/date/date-span";
import { toServerDate } from "@/ui/date/server-date";

/** An event or a poll while somebody edits it. */
export class EditedEvent extends EditedRecord<GroupEvent> {
  constructor(event: GroupEvent) {
    super(complete(event));
  }

  /** What is to be saved: the event as it is by now, with what was changed here. */
  laidOver(present?: GroupEvent): GroupEvent {
    const event = present ? this.layOver(complete(present)) : this.takeCopy();
    // Nobody wants the start of one and the end of another.
    const hasMoved = this.hasChanged("selectedDate") || this.hasChanged("selectedEnd");
    // If only the start was moved here, the end comes from the draft as well, even if somebody
    // else has changed it since.
    const { selectedDate, selectedEnd } = hasMoved ? this.takeCopy() : event;
    if (selectedDate && selectedEnd) correctEnd(selectedDate, selectedEnd);
    for (const { date, end } of event.possibleEventDates) correctEnd(date, end);
    return {
      ...event,
      selectedDate,
      selectedEnd,
      possibleEventDates: datesInOrder(event.possibleEventDates).map((one) => omit(one, "tempId")),
      possibleLocations: event.possibleLocations.map((one) => omit(one, "tempId")),
    };
  }

  override follow(present: GroupEvent): void {
    super.follow(complete(present));
  }
}

/**
 * At 17:59 the event starts today at 18:00, from 18:00 on it starts tomorrow at 18:00; it ends an
 * hour later. A poll gets neither, as its dates are still to be chosen.
 */
export function newEvent(groupId: string, isPoll: boolean): GroupEvent {
  // In the evening, after work: today's, while it is still to come.
  const evening = dayjs()
    .startOf("day")
    .add(dayjs().hour() < 18 ? 0 : 1, "day")
    .hour(18);
  return {
    id: "",
    groupId,
    name: "",
    state: isPoll ? "VOTE" : "FINALIZED",
    published: false,
    canceled: false,
    archived: false,
    markedAsTrash: false,
    fromVote: false,
    lastModified: "",
    tasks: [],
    possibleEventDates: [],
    possibleLocations: [],
    selectedDate: isPoll ? undefined : toServerDate(evening),
    selectedEnd: isPoll ? undefined : toServerDate(evening.add(1, "hour")),
  };
}

/** With all that the editor has fields for. */
function complete(stored: GroupEvent): GroupEvent {
  // Cloned, so that edits to the draft don't reach the event handed in, which may be the one in
  // the cache.
  const event = structuredClone(plain(stored));
  const { selectedDate, selectedEnd, possibleEventDates = [], possibleLocations = [] } = event;
  return {
    ...event,
    options: event.options ?? defaultOptions(),
    reminder: event.reminder ?? {},
    selectedEnd: selectedDate && endOf(selectedDate, selectedEnd),
    possibleEventDates: possibleEventDates.map((one) => ({
      ...one,
      end: endOf(one.date, one.end),
    })),
    possibleLocations,
  };
}

function defaultOptions(): EventOptions {
  return {
    generateTicket: false,
    payable: false,
    participationStateMaybeAllowed: false,
    hideParticipationStateNotHavingReplied: Boolean(
      BASE_CONFIG.switches.defaultValueForHideParticipationStateNotHavingReplied,
    ),
    yesAsDefaultCreator: true,
    yesAsDefaultAllOthers: false,
    additionalParticipantsDisabled: true,
  };
}
