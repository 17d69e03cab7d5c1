import { percent, writeNumber } from "@/base/language/numbers";

/** Numbers over the same labels. */
export interface ChartContent {
  /** "pie" shows how one series is shared out, and takes only the first. */
  kind: "lines" | "bars" | "pie";
  /** Days, answers, rows: what stands along the chart. */
  labels: readonly string[];
  series: readonly ChartSeries[];
  /** What a hundred percent are. Without it, no shares are told. */
  total?: number;
}

export interface ChartSeries {
  label: string;
  /** One a label. */
  values: readonly number[];
  /** Smooths another series: it is drawn thinner, and without points. */
  isAverage?: boolean;
}

export interface Share {
  label: string;
  /** How much it is, as it is to be read. */
  text: string;
  /** From 0 to 1. */
  share: number;
}

export const writeValue = (value = 0): string => writeNumber(value, { maximumFractionDigits: 1 });

/** Shares of many who may have chosen several things: they need not add up to a hundred. */
export const shareOf = (count: number, total: number): string => percent(count / total, 1);

/** A count and its share. Of nobody, there is none to tell. */
export const withShare = (count: number, total?: number): string =>
  count && total ? `${count} · ${shareOf(count, total)}` : String(count);
