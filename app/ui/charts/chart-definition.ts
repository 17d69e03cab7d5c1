/*
 * Turns the numbers of a chart, its colours and its place in the page into the configuration that
 * chart.js draws. Axes, numbers at the bars and datasets are built apart and joined in one
 * definition, which begins as lines or bars and is changed for a pie at the end. Room for labels
 * and numbers is reckoned in callbacks, so it follows a chart that changes its size. Long labels
 * are broken by a function that needs no chart and can be used alone.
 */
import type { Chart, ChartConfiguration, ChartDataset, Scale } from "chart.js";
import type { Options } from "chartjs-plugin-datalabels/types/options";
import { percent } from "@/base/language/numbers";
import type { ChartContent } from "./chart";
import type { ChartLook } from "./chart-look";

type Kind = "line" | "bar" | "pie";
export type ChartDefinition = ChartConfiguration<Kind, number[], string>;

interface ChartPlace {
  /** Labels stand below each other, each with its bars beside it. */
  isUpright: boolean;
  /** Nothing moves. */
  isCalm: boolean;
  /** Told which label somebody points at. */
  onPoint: (index: number | undefined) => void;
}

/** In pixels, as is the width of a letter. */
const FONT_SIZE = 12;
const SMALLEST = 9;
/**
 * Holds for the font size above: whoever changes one must change the other.
 */
const LETTER = 6.5;
const MOST_LINES = 3;
/** Lines are told apart without their colours, too. */
const DASHES = [[], [2, 4], [8, 4], [8, 4, 2, 4], [1, 6]];

/** The dashes of a line, for what stands in the page. */
export const dashesOf = (index: number): number[] => DASHES[index % DASHES.length]!;

export function defineChart(
  content: ChartContent,
  look: ChartLook,
  place: ChartPlace,
): ChartDefinition {
  const { kind, labels } = content;
  const isLines = kind === "lines";
  const names = axisOfNames(content, look, place);
  const counts = axisOfCounts(content, look);
  const definition: ChartConfiguration<"line" | "bar", number[], string> = {
    type: isLines ? "line" : "bar",
    data: { labels: [...labels], datasets: [] },
    options: {
      indexAxis: place.isUpright ? "y" : "x",
      maintainAspectRatio: false,
      // Beyond the longest bar stands its number.
      layout: { padding: kind !== "bars" ? 0 : place.isUpright ? { right: 32 } : { top: 32 } },
      // A new size that comes between the last two pictures waits for another one.
      animation: place.isCalm ? false : { duration: 180, onComplete: ({ chart }) => chart.draw() },
      events: isLines ? ["mousemove", "mouseout", "touchstart", "touchmove"] : [],
      interaction: { mode: "index", intersect: false },
      // Without an element under the pointer, the index is undefined, and the page hears that
      // nobody points any more.
      onHover: (_, [element]) => place.onPoint(element?.index),
      scales: place.isUpright ? { x: counts, y: names } : { x: names, y: counts },
      plugins: { datalabels: numbersAtBars(content, look) },
    },
  };
  const whole = definition as ChartDefinition;
  // A pie came this far as bars. It has no axes, so theirs go.
  if (kind === "pie") {
    whole.type = "pie";
    delete whole.options!.scales;
  }
  whole.data.datasets = datasetsOf(content, look);
  return whole;
}

const fontOf = (look: ChartLook) => ({ family: look.font, size: FONT_SIZE });

function axisOfNames({ kind, labels }: ChartContent, look: ChartLook, { isUpright }: ChartPlace) {
  const isLines = kind === "lines";
  return {
    grid: { display: false },
    border: { color: look.muted },
    ticks: {
      font: fontOf(look),
      color: isLines ? look.muted : look.text,
      maxRotation: 0,
      autoSkip: isLines,
      autoSkipPadding: 24,
      // Not an arrow function, since chart.js hands over the scale as this. With 390 pixels and 5
      // bars, each label has 78, so 12 letters a line; where bars lie beside their labels, a third
      // of the width gives 20.
      callback(this: Scale, _: unknown, index: number) {
        if (isLines) return labels[index];
        const room = this.chart.width / (isUpright ? 3 : labels.length);
        return inLines(labels[index]!, Math.floor(room / LETTER));
      },
    },
  };
}

function axisOfCounts({ kind }: ChartContent, look: ChartLook) {
  return {
    display: kind === "lines",
    beginAtZero: true,
    border: { display: false },
    grid: { color: look.line },
    ticks: { font: fontOf(look), color: look.muted, precision: 0, maxTicksLimit: 5 },
  };
}

function numbersAtBars({ kind, labels, total }: ChartContent, look: ChartLook): Options {
  /** Between many bars there is room for small numbers only; on a phone perhaps not for decimals, either. */
  const sizeWith = (decimals: number, { width }: Chart) =>
    (FONT_SIZE * width) / labels.length / LETTER / (percent(1 / 3, decimals).length + 1);
  // With 360 pixels and 20 labels, where a third is written as 33.3%, one decimal would leave a
  // size of 5.5. Below 9 it is dropped; 33% then gets 8.3, raised to 9.
  const decimalsOn = (chart: Chart) => (sizeWith(1, chart) < SMALLEST ? 0 : 1);
  const sizeOn = (chart: Chart) => Math.max(SMALLEST, sizeWith(decimalsOn(chart), chart));
  return {
    // An empty bar gets no number: zero counts as false here.
    display: ({ dataset, dataIndex }) => kind === "bars" && Boolean(dataset.data[dataIndex]),
    anchor: "end",
    align: "end",
    offset: 0,
    font: ({ chart }) => ({
      ...fontOf(look),
      size: total ? Math.min(FONT_SIZE, sizeOn(chart)) : FONT_SIZE,
    }),
    color: look.text,
    textAlign: "center",
    formatter: (count: number, { chart }) =>
      total ? `${percent(count / total, decimalsOn(chart))}\n${count}` : count,
  };
}

function datasetsOf(
  { kind, series }: ChartContent,
  { tones, muted, ground }: ChartLook,
): ChartDataset<Kind, number[]>[] {
  const toneOf = (index: number) => tones[index % tones.length];
  // An average uses up its index, too: the third series has the third tone even if the second is
  // an average.
  return series.map(({ label, values, isAverage }, index) => {
    const data = [...values];
    const tone = isAverage ? muted : toneOf(index);
    if (kind === "pie") {
      const backgroundColor = values.map((_, slice) => toneOf(slice));
      // A whole pie has no cut.
      const borderWidth = values.filter(Boolean).length > 1 ? 1 : 0;
      return { label, data, backgroundColor, borderColor: ground, borderWidth };
    }
    if (kind === "bars") return { label, data, backgroundColor: tone, maxBarThickness: 96 };
    return {
      label,
      data,
      borderColor: tone,
      backgroundColor: tone,
      ...(isAverage
        ? { borderWidth: 1.5, pointRadius: 0, tension: 0.4 }
        : {
            borderWidth: 2,
            pointRadius: 2,
            borderJoinStyle: "round",
            borderDash: dashesOf(index),
          }),
    };
  });
}

/** Breaks a text between its words. What is left over stands in the numbers beside the chart. */
export function inLines(text: string, length: number): string[] {
  const lines: string[] = [];
  for (const word of text.split(/\s+/)) {
    const last = lines.at(-1);
    // Strictly less leaves room for the space: with 12, "Salad" and "bar" join to 9 letters, while
    // "with", four more, begins a new line.
    if (last !== undefined && last.length + word.length < length) {
      lines[lines.length - 1] = `${last} ${word}`;
    } else lines.push(word);
  }
  // Only a single word can be longer than a line. It gives up one letter more for the dots; at
  // least one letter stays, even where the length is 0.
  const shown = lines
    .slice(0, MOST_LINES)
    .map((line) => (line.length > length ? `${line.slice(0, Math.max(1, length - 1))}…` : line));
  // A last line that was cut already has its dots; they are taken off so as not to stand twice.
  if (lines.length > MOST_LINES) shown[MOST_LINES - 1] = `${shown.at(-1)!.replace(/…$/, "")}…`;
  return shown;
}
