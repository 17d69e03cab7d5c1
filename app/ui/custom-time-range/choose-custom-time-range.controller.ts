import dayjs, { type Dayjs } from "dayjs";
import type { TextKey } from "@/base/language/texts";
import { inject } from "@/registry";
import { thisMinute } from "@/ui/date/clock";
import { type DateBounds, VlPickerService } from "@/ui/date/picker/vl-picker.service";
import {
  type ServerDate,
  toDate,
  toServerDate,
  updateDateWithoutTime,
} from "@/ui/date/server-date";
import { VlAddTimeService } from "@/ui/date/vl-add-time.service";
import { DialogController } from "@/ui/modal/dialog";

export interface CustomTimeRangeParameters {
  titleAsTranslationKey: TextKey;
  /** Without it: 30 days ago. */
  startDate?: Dayjs;
  /** Without it: now. */
  endDate?: Dayjs;
  minDateOfStartDate?: Dayjs;
  maxDateOfStartDate?: Dayjs;
  /** Asks for one moment that is still to come, the start, and not for a range of days. */
  showTimePicker?: boolean;
}

interface CustomTimeRange {
  startDate: Dayjs;
  endDate: Dayjs;
}

export class ChooseCustomTimeRangeController extends DialogController<
  CustomTimeRangeParameters,
  CustomTimeRange
> {
  private readonly pickers = inject(VlPickerService);
  private readonly times = inject(VlAddTimeService);

  readonly titleAsTranslationKey = this.parameters.titleAsTranslationKey;
  readonly showTimePicker = Boolean(this.parameters.showTimePicker);
  startDate = toServerDate(this.parameters.startDate ?? dayjs().subtract(30, "day"));
  readonly endDate = toServerDate(this.parameters.endDate ?? dayjs());

  /** The moment to come is over: it was chosen so, or the dialog has been open for long. */
  get isOver(): boolean {
    return this.showTimePicker && !thisMinute().isBefore(toDate(this.startDate));
  }

  editStartDate(event: Event): Promise<void> {
    const { minDateOfStartDate: min, maxDateOfStartDate: max } = this.parameters;
    const latest = max && toServerDate(max);
    const bounds = {
      min: min && toServerDate(min),
      max: this.showTimePicker ? latest : earlier(this.endDate, latest),
    };
    return this.edit(this.startDate, bounds, event);
  }

  editEndDate(event: Event): Promise<void> {
    return this.edit(this.endDate, { min: this.startDate, max: toServerDate(dayjs()) }, event);
  }

  /** The moment has to come after now, as an end after its start. */
  addOrEditStartTimeForSelectedDate(): Promise<void> {
    return this.times.addOrEditEndTimeForSelectedDate(toServerDate(dayjs()), this.startDate);
  }

  done(): void {
    if (this.isOver) return;
    this.closeModal({
      startDate: dayjs(toDate(this.startDate)),
      endDate: dayjs(toDate(this.endDate)),
    });
  }

  private async edit(date: ServerDate, bounds: DateBounds, event: Event): Promise<void> {
    updateDateWithoutTime(date, await this.pickers.selectDate(date, bounds, event));
  }
}

function earlier(date: ServerDate, other = date): ServerDate {
  return toDate(other) < toDate(date) ? other : date;
}
