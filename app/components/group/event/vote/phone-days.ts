import { vlRemoteLogger } from "@/base/log/remote-logger";
import type { PossibleEventDate } from "@/common/group-events/group-event";
import { type DeviceDate, findDeviceDates, mayUseCalendar } from "@/device/calendar";
import { Live } from "@/live";
import { type ServerDate, toDate } from "@/ui/date/server-date";

/** What the calendar of the phone holds on the days that a poll offers. */
export class PhoneDays extends Live {
  private readonly dates: Record<string, DeviceDate[]> = {};
  problem?: "not permitted" | "failed";

  constructor(options: readonly PossibleEventDate[]) {
    super();
    void this.load(options);
  }

  /** Nothing for a day that has not been read. */
  of({ id }: PossibleEventDate): readonly DeviceDate[] | undefined {
    return this.dates[id!];
  }

  private async load(options: readonly PossibleEventDate[]): Promise<void> {
    if (!(await mayUseCalendar("READ"))) {
      this.problem = "not permitted";
      return;
    }
    // Some phones answer only one such question at a time.
    for (const { id, date } of options) {
      try {
        this.dates[id!] = await datesOn(date);
      } catch (error) {
        vlRemoteLogger.error("PhoneDays: Error loading native calendar entries", error);
        this.problem = "failed";
      }
    }
  }
}

async function datesOn({ year, month, day }: ServerDate): Promise<DeviceDate[]> {
  const from = toDate({ year, month, day });
  const found = await findDeviceDates(from, toDate({ year, month, day: day + 1 }));
  // Whole days are those of UTC: where the phone is, they touch their neighbours.
  const noon = new Date(Date.UTC(year, month, day, 12));
  return found
    .filter(({ isAllDay, start, end }) => !isAllDay || (start <= noon && end > noon))
    .sort((one, other) => one.start.getTime() - other.start.getTime());
}
