/*
 * Prepares a survey with its answers in the demo world, and measures in the browser how long its
 * results take to appear. `fillResults` gives back the template's id, which `measureResults` needs
 * for the address of the list; there the survey is found by its title. The results are opened once
 * unmeasured, then closed and opened again for each measurement, and the medians count.
 */
import type { Page } from "playwright-core";
import type { FormFieldConfig } from "../../app/common/forms/form";
import { formsOf } from "../../demo/flow/forms";
import type { World } from "../../demo/world";
import type { Figure } from "./bench";
import { median } from "./median";
import { openScreen } from "./open-screen";
import { atFullSpeed } from "./slow-down";

const ANSWERS = 2000;
const OPENED = 5;
const TITLE = "Two thousand opinions";

/** A survey that Anna has sent, and two thousand have answered. Answers the id of its template. */
export function fillResults(world: World): string {
  const forms = formsOf(world);
  const anna = world.users.find(({ username }) => username.startsWith("anna@"))!;
  const { template } = forms.templates.all.find(
    ({ template }) => template.title.en === "What shall we cook?",
  )!;
  const form = {
    ...template,
    title: { en: TITLE },
    templateId: template.id,
    templateVersion: 1,
    flowState: "INIT" as const,
    histories: [],
    createdByMe: false,
    assignedToMe: false,
  };
  const kept = { tenantKey: "corvane", senderId: anna.id, assigneeIds: new Set<string>(), form };
  // A world with fewer users gives fewer answers, without an error.
  const userIds = world.users.slice(0, ANSWERS).map(({ id }) => id);
  const { sending, states } = forms.sendings.send(kept, userIds, anna, false);
  for (const state of states.values()) state.state = "confirm";
  // Sending has made one form per receiver; they are found by the reference they share with the
  // sending.
  const answered = forms.all.filter(({ form }) => form.multipleRefId?.id === sending.refId.id);
  for (const [index, { form }] of answered.entries()) {
    form.flowState = "CONFIRM";
    form.items = form.items.map((item) => ({ ...item, ...answerTo(item, index) }));
  }
  return template.id;
}

/**
 * Derives an answer from the index alone, so each run draws the same charts. The result is laid
 * over the item and replaces only the fields it names.
 */
function answerTo(item: FormFieldConfig, index: number): Partial<FormFieldConfig> {
  const { type, choices = [], rows = [], columns = [] } = item;
  // Steps of 7 spread the picks: of 5 entries, indexes 0, 1 and 2 take places 0, 2 and 4. With 7
  // entries it would be the same one each time, and an empty list gives undefined.
  const pick = <T>(list: readonly T[], shift = 0) => list[(index * 7 + shift) % list.length]!;
  if (type === "SCALE") return { value: 1 + (index % 5) };
  if (type === "TIME") return { hour: 11 + (index % 3), minute: index % 60 };
  // A choice is left out, as null, where the index divides by its place plus 2. Of three choices,
  // index 6 leaves out the first two and keeps the third, as 6 % 4 is 2.
  if (type === "CHECKBOXES")
    return { values: choices.map(({ id }, at) => (index % (at + 2) ? id! : null)) };
  if (type === "GRID") {
    // The row's place is the shift, so one person's answers move on by a column from row to row.
    return { values: rows.map(({ id }, at) => ({ rowId: id!, columnId: pick(columns, at).id! })) };
  }
  return { value: choices.length > 0 ? pick(choices).id : `Answer ${index}` };
}

/** For somebody who has seen results before: until the last chart is drawn. */
export async function measureResults(page: Page, templateId: string): Promise<Figure[]> {
  // This first opening is not counted, but it leaves the results open, which the loop below
  // expects when it closes them.
  await atFullSpeed(page, async () => {
    await openScreen(page, `#/instance/${templateId}/list`, "main .vl-whole");
    await open(page);
  });
  const times: number[] = [];
  const tasks: number[] = [];
  for (let opened = 0; opened < OPENED; opened++) {
    await page.locator("#cancel").click();
    // Charts still there from the last round would end the next measurement too early.
    await page.locator(".results").waitFor({ state: "detached" });
    await page.waitForTimeout(500);
    const { time, slowest } = await open(page);
    times.push(time);
    tasks.push(slowest);
  }
  return [
    { name: "results of 2,000 answers", value: median(times), unit: "ms", atMost: 500 },
    { name: "slowest task in it", value: median(tasks), unit: "ms", atMost: 100 },
  ];
}

function open(page: Page): Promise<{ time: number; slowest: number }> {
  const row = page.locator("main .vl-whole").filter({ hasText: TITLE });
  return row.evaluate(async (element: HTMLElement) => {
    // The 0 keeps `Math.max` from answering -Infinity when no long task is reported.
    const tasks: number[] = [0];
    const observer = new PerformanceObserver((list) =>
      tasks.push(...list.getEntries().map(({ duration }) => duration)),
    );
    observer.observe({ type: "longtask" });
    const start = performance.now();
    element.click();
    let charts: HTMLElement[];
    do {
      await new Promise(requestAnimationFrame);
      charts = [...document.querySelectorAll<HTMLElement>(".results canvas")];
    } while (charts.length === 0 || charts.some(({ style }) => !style.width));
    const time = performance.now() - start;
    // Tasks are told of a little later.
    await new Promise((resolve) => setTimeout(resolve, 200));
    observer.disconnect();
    return { time, slowest: Math.max(...tasks) };
  });
}
