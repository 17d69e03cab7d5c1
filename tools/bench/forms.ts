/*
 * Builds a long form in the demo world and times how it is opened and filled in. The id of the new
 * template links the two halves: the filling answers it, and the measurement opens its page. After
 * an uncounted visit, page and form are each opened five times and the medians taken. The last
 * form stays open, and the typing and the tick happen in it.
 */
import type { Page } from "playwright-core";
import type { FormFieldConfig, FormFieldType } from "../../app/common/forms/form";
import { formsOf } from "../../demo/flow/forms";
import type { World } from "../../demo/world";
import type { Figure } from "./bench";
import { drawnAfterClick } from "./drawn-after-click";
import { median } from "./median";
import { openScreen } from "./open-screen";
import { atFullSpeed } from "./slow-down";
import { watchLetters } from "./watch-letters";

const QUESTIONS = 60;
const OPENED = 5;
/**
 * With twelve types, 60 questions make five rounds. Index 12 starts the second one with TEXT
 * again.
 */
const TYPES: FormFieldType[] = [
  "TEXT",
  "MULTIPLE_CHOICE",
  "CHECKBOXES",
  "SCALE",
  "GRID",
  "DROP_DOWN",
  "NUMBER",
  "DATE",
  "TIME",
  "PARAGRAPH_TEXT",
  "UPLOAD_IMAGE",
  "UPLOAD_DOCUMENT",
];

/** A form with sixty questions, five of each type. Answers the id of its template. */
export function fillForms(world: World): string {
  const forms = formsOf(world);
  const admin = world.users.find((user) => user.admin)!;
  // The demo world must hold such a template, as the new one takes over whatever is not replaced
  // below.
  const example = forms.templates.all.find(
    ({ template }) => template.type === "form" && template.flowType === "LEVEL_ONE",
  )!;
  // Indexes count from 0 and titles from 1, so index 0 is "Choice 1".
  const entries = (name: string) =>
    [1, 2, 3, 4].map((number, index) => ({ index, title: { en: `${name} ${number}` } }));
  // Choices, rows, columns and bounds go to each question, whatever its type, so that one shape
  // serves all.
  const items = Array.from({ length: QUESTIONS }, (_, index): FormFieldConfig => ({
    index,
    type: TYPES[index % TYPES.length]!,
    required: false,
    title: { en: `Question ${index + 1}` },
    helpText: {},
    readable: ["INIT", "L1", "CONFIRM", "CANCEL"],
    writable: ["INIT"],
    choices: entries("Choice"),
    rows: entries("Row"),
    columns: entries("Column"),
    lowerBound: 1,
    upperBound: 10,
  }));
  const long = { ...example.template, title: { en: "Audit" }, startRestriction: null, items };
  return forms.templates.add({ ...long, selectRestriction: null }, admin).template.id;
}

/** The page of a template, and a form of sixty questions. */
export async function measureForms(page: Page, templateId: string): Promise<Figure[]> {
  // A locator looks for its element anew at each use, so this one holds for all the visits.
  const begin = page.locator(".main-action");
  const openPage = () => openScreen(page, `#/instance/${templateId}/list`, ".main-action");
  // What the first visit loads stays.
  await atFullSpeed(page, async () => {
    await openPage();
    await begin.click();
    // The last question stands for the whole form. It need only be in the page, as it may lie far
    // below the screen.
    await page
      .locator(".question")
      .nth(QUESTIONS - 1)
      .waitFor({ state: "attached" });
  });

  const pages: number[] = [];
  const forms: number[] = [];
  for (let opened = 0; opened < OPENED; opened++) {
    // Each round begins with the form open: the first visit leaves it so, and so does the end of
    // each round.
    await page.locator(".fill__head button").click();
    await page.evaluate(() => (location.hash = "#/dashboard"));
    await begin.waitFor({ state: "detached" });
    // The other screen has work of its own at first.
    await page.waitForTimeout(500);
    pages.push(await openPage());
    // Keeps the rest of the page's own work out of the time of the form.
    await page.waitForTimeout(500);
    // With the draft on its way between.
    forms.push(await drawnAfterClick(begin, ".question"));
  }

  // Nobody writes before he has read.
  await page
    .locator(".question")
    .nth(QUESTIONS - 1)
    .waitFor({ state: "attached" });
  // Begins after the form is complete, so that drawing the questions does not slow the letters.
  const letters = await watchLetters(page);
  await page.locator(".question textarea").first().click();
  await page.keyboard.type("Every word", { delay: 200 });
  const slowestLetter = Math.max(...(await letters.jsonValue()));
  // Without a selector the wait is for the body, which is there already, so this is the time until
  // the first frame after the click is drawn.
  const tick = await drawnAfterClick(page.locator(".question input[type=checkbox]").first());
  return [
    { name: "page of a template opened again", value: median(pages), unit: "ms", atMost: 250 },
    { name: "form of 60 questions", value: median(forms), unit: "ms", atMost: 300 },
    { name: "slowest letter in it", value: slowestLetter, unit: "ms", atMost: 50 },
    { name: "tick in it", value: tick, unit: "ms", atMost: 50 },
  ];
}
