import dayjs from "dayjs";
import { type Component, markRaw } from "vue";
import { t } from "@/base/language/texts";
import { Live } from "@/live";
import { inject } from "@/registry";
import { controlOf } from "@/ui/action-sheet/open-panel";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { type ServerDate, type TimeOfDay, toDate, toServerDate } from "../server-date";
import { OpenPicker, type PickerContent } from "./open-picker";

/** The first and the last day that can be picked. Without them: from today to the end of the year after next. */
export interface DateBounds {
  min?: ServerDate;
  max?: ServerDate;
}

type View = () => Promise<{ default: Component }>;

/** Lets people pick days and times. On large screens the picker stands at the control that was clicked. */
export class VlPickerService extends Live {
  /** There is one at a time. */
  picker?: OpenPicker;

  /** Answers the picked day or, when nothing is picked, the date that it was opened with. */
  selectDate<T extends ServerDate | undefined>(
    date: T,
    bounds?: DateBounds,
    event?: Event,
  ): Promise<ServerDate | T> {
    const properties = limits(date ? [date] : [], bounds);
    const content = { label: t("aria-label.datepicker"), value: date, properties };
    return this.open<ServerDate | T>(() => import("./date-picker.vue"), content, event);
  }

  /** Answers the days that are marked when it closes. */
  selectDates(dates: ServerDate[], event?: Event): Promise<ServerDate[]> {
    const content = { label: t("aria-label.datepicker"), value: dates, properties: limits(dates) };
    return this.open(() => import("./dates-picker.vue"), content, event);
  }

  /** Answers nothing when it is closed otherwise than by the button, which `doneLabel` names. */
  selectTime(start: TimeOfDay, doneLabel: string): Promise<TimeOfDay | undefined> {
    const properties = { start, doneLabel };
    const content = { label: t("aria-label.timepicker"), value: undefined, properties };
    return this.open<TimeOfDay | undefined>(() => import("./time-picker.vue"), content);
  }

  private async open<T>(
    loadView: View,
    content: Omit<PickerContent<T>, "view">,
    event?: Event,
  ): Promise<T> {
    // While the view loads, the event forgets where it was.
    const control = event && controlOf(event);
    const loading = loadView();
    loading.catch(() => inject(NotificationFactory).unexpectedError());
    const view = markRaw((await loading).default);
    this.picker?.dismiss();
    return new Promise((resolve) => {
      this.picker = new OpenPicker({ ...content, view }, control, (value) => {
        this.picker = undefined;
        resolve(value as T);
      });
    });
  }
}

function limits(dates: ServerDate[], { min, max }: DateBounds = {}): Required<DateBounds> {
  const now = toServerDate(dayjs());
  return {
    min: [min ?? now, ...dates].reduce((first, date) =>
      toDate(date) < toDate(first) ? date : first,
    ),
    max: max ?? { year: now.year + 2, month: 11, day: 31 },
  };
}
