import dayjs, { type ConfigType, type Dayjs } from "dayjs";
import advancedFormat from "dayjs/plugin/advancedFormat";
import calendar from "dayjs/plugin/calendar";
import localizedFormat from "dayjs/plugin/localizedFormat";
import relativeTime from "dayjs/plugin/relativeTime";
import { dateLanguage } from "@/base/language/date-locales";
import { measured } from "@/base/language/numbers";
import { t, type TextKey } from "@/base/language/texts";
import { thisMinute, today } from "./clock";
import { hourAndMinute, write, writeTime } from "./date-words";
import { isServerDate, type ServerDate, toDate } from "./server-date";

dayjs.extend(advancedFormat);
dayjs.extend(calendar);
dayjs.extend(localizedFormat);
dayjs.extend(relativeTime);

export type DateInput = ConfigType | ServerDate;

interface YearOption {
  /** Also says the year that is now. */
  withYear?: boolean;
}

const CALENDAR_CASES = [
  "sameDay",
  "nextDay",
  "nextWeek",
  "lastDay",
  "lastWeek",
  "sameElse",
] as const;

/** Lengths in minutes, longest first. */
const UNITS = [
  ["year", 525_960],
  ["month", 43_830],
  ["day", 1440],
  ["hour", 60],
  ["minute", 1],
] as const;

/** Turns dates and times into text, so that they look alike everywhere. */
export class VlDateFormatService {
  /** "Tue, 5th Mar"; with the year when that is another than now. */
  formatDate(date: DateInput, option?: YearOption): string {
    return this.format(date, `ddd, Do MMM${shortYear(date, option)}`);
  }

  formatDateShort(date: DateInput, option?: YearOption): string {
    return this.format(date, `Do MMM${shortYear(date, option)}`);
  }

  /** "Tuesday, 5th March". */
  formatDateLong(date: DateInput, { withYear = false }: YearOption = {}): string {
    return this.format(date, `dddd, Do MMMM${withYear ? " YYYY" : ""}`);
  }

  formatDateSortable(date: DateInput): string {
    return this.format(date, "YYYY-MM-DD LT");
  }

  /** Names its year unless that is now. */
  formatMonth(date: DateInput): string {
    const year = read(date).isSame(today(), "year") ? undefined : "numeric";
    return write(read(date).toDate(), { month: "long", year });
  }

  /** Nothing for no time. */
  formatTime(date?: DateInput): string {
    return date ? writeTime(read(date).toDate()) : "";
  }

  formatDateAndTime(date: DateInput, option?: YearOption): string {
    return `${this.formatDate(date, option)} ${this.formatTime(date)}`;
  }

  /** "today at 2:07 PM", "last Monday at 9:00 AM". */
  formatAsCalendarWithTime(date: DateInput): string {
    return this.formatAsCalendar(date, "with-time");
  }

  formatAsCalendarWithoutTime(date: DateInput): string {
    return this.formatAsCalendar(date, "without-time");
  }

  /** "2 hours ago". Where the clock of the back end is ahead of ours, what just was is now. */
  formatTimeAgo(date: DateInput): string {
    const now = thisMinute();
    return localized(Math.min(read(date).valueOf(), now.valueOf())).from(now);
  }

  /** A length of time in its largest unit, such as "1.5 hours". */
  humanizeExactly(minutes: number): string {
    const length = Math.abs(minutes);
    const [unit, minutesOfUnit] = UNITS.find(([, least]) => length >= least) ?? UNITS.at(-1)!;
    return measured(length / minutesOfUnit, unit);
  }

  /** By the patterns of dayjs. Days ("ddd, Do MMM", "ll", "l") are written as each language does. */
  format(date: DateInput, pattern: string): string {
    const options = pattern === "l" ? {} : wordsOf(pattern);
    return options ? write(read(date).toDate(), options) : localized(date).format(pattern);
  }

  private formatAsCalendar(date: DateInput, kind: "with-time" | "without-time"): string {
    const cases = CALENDAR_CASES.map((name) => [
      name,
      () =>
        this.format(
          date,
          t(`time-and-date.format.calendar-time.${kind}.${name}` satisfies TextKey),
        ),
    ]);
    return localized(date).calendar(today(), Object.fromEntries(cases));
  }
}

const IN_WORDS: Record<string, string> = {
  LL: "Do MMMM YYYY",
  ll: "Do MMM YYYY",
  lll: "Do MMM YYYY LT",
  llll: "ddd, Do MMM YYYY LT",
};

/** What a pattern names, where a language has its own order, cases and signs for it. */
function wordsOf(pattern: string): Intl.DateTimeFormatOptions | undefined {
  const parts = IN_WORDS[pattern] ?? pattern;
  const language = dateLanguage.value;
  if (language === "en" || language === "de" || !/D[o.] MMM/.test(parts)) return undefined;
  return {
    weekday: parts.includes("dddd") ? "long" : parts.includes("dd") ? "short" : undefined,
    day: "numeric",
    month: parts.includes("MMMM") ? "long" : "short",
    year: parts.includes("YY") ? "numeric" : undefined,
    ...(parts.includes("LT") && hourAndMinute()),
  };
}

function localized(date: DateInput): Dayjs {
  return read(date).locale(dateLanguage.value);
}

function read(date: DateInput): Dayjs {
  return dayjs(isServerDate(date) ? toDate(date) : date);
}

function shortYear(date: DateInput, { withYear = false }: YearOption = {}): string {
  return withYear || read(date).year() !== today().year() ? " 'YY" : "";
}
