import dayjs from "dayjs";
import { markRaw } from "vue";
import { sortedByName } from "@/base/language/sort-names";
import { t } from "@/base/language/texts";
import { storedEntry } from "@/base/storage/stored-entry";
import { CalendarCacheService } from "@/common/calendars/calendar-cache.service";
import {
  CalendarEntriesService,
  type EntryItem,
} from "@/common/calendars/calendar-entries.service";
import { type EventItem, eventItems } from "@/common/group-events/event-items";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { derived, Live } from "@/live";
import { inject } from "@/registry";
import { byTime, periodOf, touches } from "@/ui/calendar/days";
import { today } from "@/ui/date/clock";
import { NavigationService } from "@/ui/navigation/navigation.service";

/** By the id of a calendar: whether the start page of this device leaves it out. */
const hidden = storedEntry<Record<string, boolean>>("filteredDashboardCalendars", {
  outlivesSignOut: true,
});
const areEventsHidden = storedEntry<boolean>("hideGroupEventsInDashboardCalendar", {
  outlivesSignOut: true,
});
/** Among the calendars to choose from, the events of groups. */
const EVENTS = "group-events";

type OwnDate = EntryItem | EventItem;

/** The dates of the company's calendars and of the person's groups, a month at a time. */
export class OwnDates extends Live {
  private readonly calendars = inject(CalendarCacheService);
  /** Without one it is today, also on the morning after. */
  private chosenDay?: Date;
  /** Its first moment, which stays when another of its days is chosen. */
  private readonly month = derived(() =>
    new Date(this.date.getFullYear(), this.date.getMonth()).getTime(),
  );
  /** To go through all birthdays of a large company takes long. */
  private readonly occurrences = derived(() => {
    const shown = this.calendars.getCachedCalendars().filter(({ id }) => !hidden.value?.[id]);
    const month = periodOf("month", new Date(this.month));
    return markRaw(inject(CalendarEntriesService).occurrencesBetween(shown, ...month));
  });
  /** Of the whole month. */
  readonly items = derived<readonly OwnDate[]>(() => markRaw(this.makeItems()));

  get date(): Date {
    return this.chosenDay ?? today().toDate();
  }

  set date(day: Date) {
    this.chosenDay = day;
  }

  goToToday(): void {
    this.chosenDay = undefined;
  }

  get itemsOfDay(): OwnDate[] {
    const [from, to] = periodOf("day", this.date);
    return this.items.filter((item) => touches(item, from, to)).toSorted(byTime);
  }

  /** Who has left something out can take it back here, though there is nothing to see now. */
  get isEmpty(): boolean {
    const hasHidden = Object.values(hidden.value ?? {}).some(Boolean) || areEventsHidden.value;
    const hasEntries = this.calendars.getCachedCalendars().some(({ entries }) => entries.length);
    return !hasHidden && !hasEntries && eventItems().length === 0;
  }

  async choose(): Promise<void> {
    const calendars = this.calendars.getCachedCalendars().map((calendar) => ({
      value: calendar.id,
      description: this.calendars.nameOf(calendar),
      isChecked: !hidden.value?.[calendar.id],
    }));
    const options = sortedByName(calendars, ({ description }) => description);
    const events = {
      value: EVENTS,
      description: t("common.label.group_events"),
      isChecked: !areEventsHidden.value,
    };
    const hasGroups = inject(GroupCacheService).getGroupWrappers().length > 0;
    const chosen = await inject(VlModalService).showMultiSelect({
      title: t("calendar.label.show_calendar"),
      selectOptions: hasGroups ? [...options, events] : options,
    });
    if (!chosen) return;
    const left = chosen.filter(({ isChecked }) => !isChecked).map(({ value }) => value);
    if (hasGroups) areEventsHidden.value = left.includes(EVENTS);
    hidden.value = Object.fromEntries(left.filter((id) => id !== EVENTS).map((id) => [id, true]));
  }

  open(item: OwnDate): void {
    if ("event" in item) {
      const { groupId, id: eventId } = item.event;
      void inject(VlModalService).showEventDetails({
        groupId,
        eventId,
        showJumpToGroupButton: true,
      });
    } else {
      const day = dayjs(item.start).format("YYYY-MM-DD");
      void inject(NavigationService).navigateToCalendar(undefined, item.entry.entryId, day);
    }
  }

  private makeItems(): OwnDate[] {
    const [from, to] = periodOf("month", new Date(this.month));
    const events = areEventsHidden.value ? [] : eventItems();
    return [
      ...inject(CalendarEntriesService).itemsOf(this.occurrences),
      ...events.filter((item) => touches(item, from, to)),
    ];
  }
}
