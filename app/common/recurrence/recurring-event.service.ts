import dayjs, { type ConfigType } from "dayjs";
import { dateLanguage } from "@/base/language/date-locales";
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { inject } from "@/registry";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";
import { type Recurrence, WEEK_DAYS } from "./series";

/** What people choose from, in this order. */
export const REPEAT_VARIANTS = [
  "repeat_none",
  "repeat_daily",
  "repeat_weekly",
  "repeat_monthly",
  "repeat_yearly",
  "repeat_working_days",
  "repeat_custom",
] as const;
export type RepeatVariant = (typeof REPEAT_VARIANTS)[number];

/** By ISO weekday, 1 being Monday: whether it is chosen. */
export type WeekdayMap = Record<number, boolean>;

const WORKING_DAYS = "MO,TU,WE,TH,FR";

/** Makes, names and describes the rules by which something repeats. */
export class RecurringEventService {
  private readonly formats = inject(VlDateFormatService);

  /** The rule of a simple choice, for something that begins then. */
  calculateRecurringRule(variant: RepeatVariant, start: ConfigType): Recurrence | undefined {
    if (variant === "repeat_none") return undefined;
    const rule = simpleRule(variant, start);
    if (!rule) {
      const text = "RecurringEventService: Unknown recurring repeat variant: ";
      vlRemoteLogger.error(text + variant);
      return undefined;
    }
    return { ...rule, interval: 1 };
  }

  /** Leaves what a rule of its kind has, without its end. With a day, a position in the month goes. */
  clearUnnecessaryFields(rule: Recurrence): Recurrence | undefined {
    const { repeat, interval, weekDays, day, month, pos } = rule;
    const place = day ? { day } : { pos, weekDays };
    switch (repeat) {
      case "daily":
        return { repeat, interval };
      case "weekly":
        return { repeat, weekDays, interval };
      case "monthly":
        return { repeat, ...place, interval };
      case "yearly":
        return { repeat, ...place, month, interval };
      default:
        vlRemoteLogger.error(`RecurringEventService: Unknown recurring repeat: ${String(repeat)}`);
        return undefined;
    }
  }

  /** Whichever day a simple rule names; when it ends plays no part. */
  getRepeatVariant(rule?: Recurrence): RepeatVariant {
    if (!rule) return "repeat_none";
    const { repeat, interval, weekDays, day, month, pos } = rule;
    if ((interval || 1) > 1) return "repeat_custom";
    if (repeat === "daily") return "repeat_daily";
    if (repeat === "weekly" && weekDays?.length === 2) return "repeat_weekly";
    if (repeat === "weekly" && weekDays === WORKING_DAYS) return "repeat_working_days";
    if (repeat === "monthly" && (day || !pos)) return "repeat_monthly";
    if (repeat === "yearly" && month && !pos && !weekDays) return "repeat_yearly";
    return "repeat_custom";
  }

  /** The same choice for something that now begins at another time. Rules of people's own stay. */
  getRecurrenceRule(rule: Recurrence | undefined, newStart: ConfigType): Recurrence | undefined {
    const variant = this.getRepeatVariant(rule);
    return variant === "repeat_custom" ? rule : simpleRule(variant, newStart);
  }

  /** Its end stays, as long as it does not come before the new start. */
  moveRule(rule: Recurrence, newStart: string): Recurrence {
    const moved = { ...rule, ...this.getRecurrenceRule(rule, newStart) };
    if (moved.until && moved.until < newStart) moved.until = newStart;
    return moved;
  }

  /** "Every 2 weeks on Monday, Wednesday until June 30, 2025". */
  getRecurrenceText(rule: Recurrence | undefined, start: ConfigType): string | undefined {
    if (!rule) return undefined;
    const { until, count } = rule;
    const end = until && ` ${t("common.label.until")} ${this.formats.format(until, "LL")}`;
    return `${this.rhythm(rule, start)}${end ?? ""}${count ? `, ${count} ${timesWord(count)}` : ""}`;
  }

  transformIsoWeekdayInWeekday(isoWeekday: number): string {
    return WEEK_DAYS[isoWeekday - 1]!;
  }

  transformWeekdayMapInWeekdays(map: WeekdayMap): string {
    return WEEK_DAYS.filter((_code, index) => map[index + 1]).join(",");
  }

  transformWeekdaysInWeekdayMap(weekDays: string): WeekdayMap {
    const codes = weekDays.split(",");
    return Object.fromEntries(codes.map((code) => [WEEK_DAYS.indexOf(code) + 1, true]));
  }

  weekdayName(code: string, form: "dddd" | "dd" = "dddd"): string {
    // A Monday, and the days after it.
    return this.formats.format(new Date(2024, 0, 1 + WEEK_DAYS.indexOf(code)), form);
  }

  /** 1 is January. */
  monthName(month: number): string {
    return this.formats.format(new Date(2024, month - 1), "MMMM");
  }

  /**
   * "first" to "fourth", or "last", as it is said of that weekday. Some languages have a second form for
   * names on -a, and a third for Sunday: "1.º|1.ª", "первый|первая|первое".
   */
  positionWord(position: number, weekDay: string): string {
    const forms = positionForms(position).split("|");
    const form = /[aая]$/.test(this.weekdayName(weekDay)) ? 1 : weekDay === "SU" ? 2 : 0;
    return forms[form] ?? forms[0]!;
  }

  /** As it stands beside a day, where some languages decline it: "května" in "1. května". */
  private monthOfDate(month: number): string {
    return (
      new Intl.DateTimeFormat(dateLanguage.value, { day: "numeric", month: "long" })
        .formatToParts(new Date(2024, month - 1))
        .find(({ type }) => type === "month")?.value ?? ""
    );
  }

  private rhythm(rule: Recurrence, start: ConfigType): string {
    const { repeat, weekDays = weekdayOf(start), pos } = rule;
    const n = rule.interval || 1;
    const isEach = n === 1;
    if (repeat === "daily") {
      return isEach
        ? t("calendar.recurrence-text.every_1_day")
        : t("calendar.recurrence-text.every_n_days", { n });
    }
    if (repeat === "weekly") {
      const names = weekDays.split(",").map((code) => this.weekdayName(code));
      const words = { n, weekDays: names.join(", ") };
      return isEach
        ? t("calendar.recurrence-text.every_1_week_on", words)
        : t("calendar.recurrence-text.every_n_weeks_on", words);
    }
    const month = rule.month ?? dayjs(start).month() + 1;
    const words = {
      n,
      day: rule.day ?? dayjs(start).date(),
      monthName: pos ? this.monthName(month) : this.monthOfDate(month),
      pos: pos && this.positionWord(pos, weekDays),
      weekDay: pos && this.weekdayName(weekDays),
    };
    if (repeat === "monthly" && pos) {
      return isEach
        ? t("calendar.recurrence-text.every_1_month_on_weekday_m", words)
        : t("calendar.recurrence-text.every_n_months_on_weekday_m", words);
    }
    if (repeat === "monthly") {
      return isEach
        ? t("calendar.recurrence-text.every_1_month_on_day", words)
        : t("calendar.recurrence-text.every_n_months_on_day", words);
    }
    if (pos) {
      return isEach
        ? t("calendar.recurrence-text.every_1_year_on_weekday_m", words)
        : t("calendar.recurrence-text.every_n_years_on_weekday_m", words);
    }
    return isEach
      ? t("calendar.recurrence-text.every_1_year_on_day", words)
      : t("calendar.recurrence-text.every_n_years_on_day", words);
  }
}

/** "time" or "times". A third form, where a language has one for 2 to 4, stands first, before a "|". */
export function timesWord(count: number): string {
  const kind = new Intl.PluralRules(dateLanguage.value).select(count);
  if (kind === "one") return t("calendar.label.recurring.ends.after_one_time");
  const forms = t("calendar.label.recurring.ends.after_n_times").split("|");
  return kind === "few" ? forms[0]! : forms.at(-1)!;
}

function positionForms(position: number): string {
  switch (position) {
    case 1:
      return t("calendar.label.recurring.monthly-on.first");
    case 2:
      return t("calendar.label.recurring.monthly-on.second");
    case 3:
      return t("calendar.label.recurring.monthly-on.third");
    case 4:
      return t("calendar.label.recurring.monthly-on.fourth");
    case -1:
      return t("calendar.label.recurring.monthly-on.last");
    default:
      return "unknown";
  }
}

const weekdayOf = (day: ConfigType) => WEEK_DAYS[(dayjs(day).day() + 6) % 7]!;

function simpleRule(variant: RepeatVariant, start: ConfigType): Recurrence | undefined {
  const moment = dayjs(start);
  switch (variant) {
    case "repeat_daily":
      return { repeat: "daily" };
    case "repeat_weekly":
      return { repeat: "weekly", weekDays: weekdayOf(start) };
    case "repeat_working_days":
      return { repeat: "weekly", weekDays: WORKING_DAYS };
    case "repeat_monthly":
      return { repeat: "monthly", day: moment.date() };
    case "repeat_yearly":
      return { repeat: "yearly", day: moment.date(), month: moment.month() + 1 };
    default:
      return undefined;
  }
}
