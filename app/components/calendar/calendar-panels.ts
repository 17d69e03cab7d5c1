import type { EntryItem } from "@/common/calendars/calendar-entries.service";
import { Live } from "@/live";
import { OpenPanel } from "@/ui/action-sheet/open-panel";

/** What lies beside the calendar, one at a time: an entry, all of a day, or else the options. */
export class CalendarPanels extends Live {
  panel?: OpenPanel<void>;
  item?: EntryItem;
  day?: Date;

  /** What another one opens stands in its place. */
  open(control?: Element, { item, day }: { item?: EntryItem; day?: Date } = {}): void {
    const place = this.panel?.control ?? control;
    this.close();
    this.item = item;
    this.day = day;
    this.panel = new OpenPanel(place, () => (this.panel = undefined));
  }

  close(): void {
    this.panel?.close();
  }
}
