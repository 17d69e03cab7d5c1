/*
 * Mounts the chart component with a fake in place of the package and checks that its table of
 * numbers is there without the drawing. New content goes in through a shallow ref and must reach
 * the chart already drawn, or start another attempt after a failed load. The breaking of long
 * labels is tested apart, without a component.
 */
import { Quasar } from "quasar";
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { createApp, h, nextTick, shallowRef } from "vue";
import { setTable, useTables } from "@/base/language/texts";
import type { ChartContent } from "./chart";
import { inLines } from "./chart-definition";
import { loadCharts } from "./load-charts";
import VlChart from "./vl-chart.vue";

const drawn = vi.hoisted(() => vi.fn());
vi.mock("./load-charts", () => ({ loadCharts: vi.fn() }));
vi.mock("./chart-turns", () => ({ nextTurn: async () => undefined }));

/**
 * Takes over the fields of the definition, so that chart.data leads to what the component has set.
 */
class FakeChart {
  update = vi.fn();
  destroy = vi.fn();
  constructor(_: unknown, definition: object) {
    Object.assign(this, definition);
    drawn(this);
  }
}

const SCALE: ChartContent = {
  kind: "bars",
  labels: ["1", "2", "3", "4", "5"],
  series: [{ label: "Answers", values: [0, 2, 0, 0, 1] }],
  total: 3,
};

beforeEach(async () => {
  drawn.mockClear();
  vi.mocked(loadCharts).mockResolvedValue(FakeChart as never);
  setTable("test", { "common.label.numbers": "Numbers" });
  await useTables(["test"]);
});

function show(first: ChartContent) {
  const content = shallowRef(first);
  const page = document.createElement("div");
  const app = createApp(() => h(VlChart, { label: "How was it?", content: content.value }));
  app.use(Quasar);
  app.mount(page);
  onTestFinished(() => app.unmount());
  return { content, page };
}

const rowsOf = (page: Element) =>
  [...page.querySelectorAll("tbody tr")].map((row) =>
    [...row.children].map((cell) => cell.textContent.replace(/\s+/g, " ").trim()).join(": "),
  );

test("the numbers are text, and the drawing follows them in its place", async () => {
  const { content, page } = show(SCALE);
  expect(rowsOf(page)[1]).toBe("2: 2 (66.7%)");
  expect(rowsOf(page)[4]).toBe("5: 1 (33.3%)");
  await vi.waitFor(() => expect(drawn).toHaveBeenCalledTimes(1));

  // A new object, since a shallow ref notices only a replacement, and the next test needs the old
  // numbers.
  content.value = { ...SCALE, series: [{ label: "Answers", values: [0, 2, 0, 0, 2] }], total: 4 };
  await nextTick();
  const [chart] = drawn.mock.lastCall!;
  expect(chart.update).toHaveBeenCalledTimes(1);
  expect(chart.data.datasets[0].data).toEqual([0, 2, 0, 0, 2]);
  expect(drawn).toHaveBeenCalledTimes(1);
});

test("where the package fails to load, the numbers are there, and new ones try again", async () => {
  // Only the next call fails; the one after it gets the fake again from beforeEach.
  vi.mocked(loadCharts).mockRejectedValueOnce(new Error("offline"));
  const { content, page } = show(SCALE);
  await vi.waitFor(() => expect(loadCharts).toHaveBeenCalled());
  expect(rowsOf(page)).toHaveLength(5);
  await new Promise((resolve) => setTimeout(resolve));
  // The same numbers in another object are enough for a new attempt.
  content.value = { ...SCALE };
  await vi.waitFor(() => expect(drawn).toHaveBeenCalledTimes(1));
});

test("long names are broken between their words", () => {
  // Four lines come out, the last with "region"; the third takes the dots for it.
  expect(inLines("Salad bar with things from the region", 12)).toEqual([
    "Salad bar",
    "with things",
    "from the…",
  ]);
  expect(inLines("Arbeitsunfähigkeit", 8)).toEqual(["Arbeits…"]);
  expect(inLines("", 8)).toEqual([""]);
});
