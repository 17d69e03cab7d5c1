/*
 * Turns the upcoming events from the cache into calendar items, with color and kind taken from the
 * cached group and the note from the answer of the person. Items are built anew on each call.
 */
import { mdiAccountGroup } from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { inject } from "@/registry";
import type { CalendarItem } from "@/ui/calendar/days";
import { toDate } from "@/ui/date/server-date";
import { EventCacheService } from "./event-cache.service";
import { endOf } from "./event-dates";
import { answerText } from "./event-words";
import type { GroupEvent } from "./group-event";
import { needsAnswer } from "./participation";

export interface EventItem extends CalendarItem {
  event: GroupEvent;
}

/** The events of all groups as a calendar shows them. Polls have no date yet. */
export function eventItems(): EventItem[] {
  const groups = inject(GroupCacheService);
  return inject(EventCacheService)
    .upcoming()
    .flatMap((event) => {
      const { id, name, groupId, selectedDate, selectedEnd, selectedLocation } = event;
      // The empty array makes flatMap leave the event out.
      if (!selectedDate) return [];
      // The group may be missing from the cache; the item then is light grey and has no kind.
      const group = groups.getGroupWrapper(groupId);
      const allDay = selectedDate.hour === undefined;
      const end = toDate(endOf(selectedDate, selectedEnd));
      // White would not be seen.
      const color = group?.groupColor === "white" ? "black" : group?.groupColor;
      // Moves the end to the next local midnight, whatever time it had: the 28th, or the 28th at
      // 17:00, becomes the 29th at 0:00. Counting by the clock instead of adding hours keeps this
      // right on days of 23 or 25 hours.
      if (allDay) end.setHours(24, 0, 0, 0);
      return {
        key: `event ${id}`,
        title: name,
        color: color ?? "lightgrey",
        allDay,
        start: toDate(selectedDate),
        end,
        editable: false,
        icon: mdiAccountGroup,
        isOpen: needsAnswer(event),
        location: selectedLocation,
        note: noteOn(event),
        kind: group?.displayName,
        event,
      };
    });
}

/** Whether it takes place, and with the person. */
function noteOn(event: GroupEvent): string | undefined {
  if (event.canceled) return t("common.label.canceled");
  const { participationState } = event.userParticipation ?? {};
  if (participationState) return answerText(event, participationState);
  return needsAnswer(event) ? t("events.label.are_you_going") : undefined;
}
