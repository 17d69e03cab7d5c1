/*
 * Mounts the question component on a detached element and drives it through its inputs and
 * buttons, then reads the outcome from the reactive question object, the AnswerCheck and the
 * rendered text. Services that a test needs are put into the registry with provide before anything
 * is shown. Error and empty texts are compared by their keys. Clicks and typing wait for nextTick,
 * because Vue renders later than the change.
 */
import { Quasar } from "quasar";
import { beforeEach, expect, test, vi } from "vitest";
import { createApp, h, nextTick, reactive } from "vue";
import { dateLanguage } from "@/base/language/date-locales";
import { UserService } from "@/base/session/user.service";
import { UploadDocumentService } from "@/common/documents/upload/upload-document.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { provide } from "@/registry";
import { VlPickerService } from "@/ui/date/picker/vl-picker.service";
import type { FormFieldConfig } from "../form";
import { AnswerCheck } from "./answer-check";
import { arrangeAnswer, isAnswered } from "./question-types";
import VlQuestion from "./vl-question.vue";

const entries = (...ids: string[]) => ids.map((id, index) => ({ id, index, title: { en: id } }));

beforeEach(() => provide(UserService, { signedIn: () => true, getUserId: () => "me" }));

/** Shows a question to somebody who answers it. */
function show(config: Partial<FormFieldConfig>, mode: "answer" | "read" = "answer") {
  const stored = { id: "q", title: { en: "Question" }, ...config } as FormFieldConfig;
  // arrangeAnswer has to run before mounting, since it puts stored values at the places of their
  // choices or rows. reactive then lets a test see what the component writes, and the component
  // what a test writes.
  const question = reactive(arrangeAnswer(stored));
  const check = new AnswerCheck();
  const place = document.createElement("div");
  const form = { id: "f", templateId: "t", flowState: "L1" } as const;
  createApp(() => h(VlQuestion, { question, mode, check, form }))
    .use(Quasar)
    .mount(place);
  // Asked anew at each call, as a render may replace elements. The index counts inputs, selects
  // and text areas together, in document order.
  const controls = () => [...place.querySelectorAll<HTMLInputElement>("input, select, textarea")];
  const tap = async (index: number) => {
    controls()[index]!.click();
    await nextTick();
  };
  const type = async (text: string, index = 0) => {
    controls()[index]!.value = text;
    controls()[index]!.dispatchEvent(new Event("input"));
    controls()[index]!.dispatchEvent(new Event("change"));
    await nextTick();
  };
  return { question, check, place, controls, tap, type };
}

test("ticks stand at the places of their choices, however they were stored", async () => {
  const { question, tap } = show({ type: "CHECKBOXES", choices: entries("a", "b", "c") });
  await tap(0);
  await tap(2);
  expect(question.values).toEqual(["a", null, "c"]);
  // The stored values are out of order and hold an id without a choice. Going through a, b, c
  // gives a, null, c: "gone" is dropped, and the gap at b stays.
  const again = show({
    type: "CHECKBOXES",
    choices: entries("a", "b", "c"),
    values: ["gone", "c", "a"],
  });
  expect(again.controls().map(({ checked }) => checked)).toEqual([true, false, true]);
  expect(again.question.values).toEqual(["a", null, "c"]);
});

test("of a grid every row must be answered; what is missing is said at its row only", async () => {
  const { question, check, place, tap } = show({
    type: "GRID",
    required: true,
    rows: entries("1", "2", "3"),
    columns: entries("x", "y"),
  });
  await tap(0);
  // Two columns to a row: controls 0 and 1 belong to row 1, 2 and 3 to row 2, so 5 is column y of
  // row 3.
  await tap(5);
  const cells = [{ rowId: "1", columnId: "x" }, null, { rowId: "3", columnId: "y" }];
  expect(question.values).toEqual(cells);
  expect(isAnswered(question)).toBe(false);
  check.wasTried = true;
  await nextTick();
  const rows = [...place.querySelectorAll("tbody tr")].map((row) => row.textContent);
  expect(rows.map((text) => text?.includes("common.error.required"))).toEqual([false, true, false]);
  // A second tap on the chosen cell empties it, and null keeps the place of row 1.
  await tap(0);
  expect(question.values![0]).toBeNull();
});

test("a scale begins at 0, and a second tap takes the answer back", async () => {
  const { question, tap } = show({ type: "SCALE", lowerBound: 0, upperBound: 5 });
  await tap(0);
  // 0 is falsy, yet must count as an answer; a check by truthiness would fail here.
  expect([question.value, isAnswered(question)]).toEqual([0, true]);
  await tap(0);
  expect(isAnswered(question)).toBe(false);
});

test.each(["MULTIPLE_CHOICE", "DROP_DOWN"] as const)(
  "another answer counts without a word, and gives way to a choice: %s",
  async (type) => {
    const shown = show({ type, choices: entries("a"), hasOtherOption: true, value: "a" });
    // A select is changed by setting its value to an id, radio buttons by clicking the one at the
    // index, so each type uses just one of the two parameters.
    const choose = (index: number, id: string) =>
      type === "DROP_DOWN" ? shown.type(id) : shown.tap(index);
    await choose(1, "other");
    // The empty string marks the other answer as chosen, for isAnswered looks only for undefined
    // and null there. Going back to a choice must therefore set null, not "".
    expect(shown.question).toMatchObject({ value: null, otherValue: "" });
    expect(isAnswered(shown.question)).toBe(true);
    await choose(0, "a");
    expect(shown.question).toMatchObject({ value: "a", otherValue: null });
  },
);

test("a number is read as it was typed", () => {
  dateLanguage.value = "de";
  const { place } = show({ type: "NUMBER", value: 1.234 }, "read");
  // Set back before the assertion, so that a failure can't leave German to the next tests. The
  // text is already rendered, and no tick passes in which it could change.
  dateLanguage.value = "en";
  expect(place.textContent).toContain("1,234");
});

test("a number that can't be read is no answer, and holds the form up", async () => {
  const { question, check, type, place, controls } = show({ type: "NUMBER" });
  await type("12,5x");
  expect([question.value, check.mistakes.q]).toEqual([null, "common.error.number"]);
  expect(place.textContent).toContain("common.error.number");
  await type("-12.5");
  expect([question.value, check.mistakes.q]).toEqual([-12.5, undefined]);
  await type("");
  expect([question.value, check.mistakes.q]).toEqual([null, undefined]);
  // Somebody else has answered.
  await type("x");
  question.value = 15.5;
  await nextTick();
  // A value set from outside replaces the unreadable text and takes its mistake away.
  expect([controls()[0]!.value, check.mistakes.q]).toEqual(["15.5", undefined]);
});

test("days and times, midnight too", async () => {
  provide(VlPickerService, {
    selectDate: async () => ({ year: 2024, month: 2, day: 5 }) as never,
  });
  const day = show({ type: "DATE" });
  day.place.querySelector("button")!.click();
  await vi.waitFor(() => expect(day.question).toMatchObject({ year: 2024, month: 2, day: 5 }));
  const midnight = { type: "TIME", hour: 0, minute: 0 } as const;
  // Both numbers are 0, so the hour must be tested for presence, not truth.
  expect(isAnswered(midnight as FormFieldConfig)).toBe(true);
  expect(show(midnight, "read").place.textContent).toContain("12:00 AM");
  expect(show({ type: "TIME" }, "read").place.textContent).toContain("no_time_selected");
});

test("files hold the form up until the last one has ended", async () => {
  const arrive: (() => void)[] = [];
  provide(VlModalService, { showBrowserUploadDialog: async () => [new File([], "a")] });
  provide(UploadDocumentService, {
    uploadDocuments: async (target, _files, wish) => {
      expect(target.refId).toEqual({ templateId: "t", formId: "f", itemId: "q" });
      for (const galleryId of ["one", "two"]) {
        // Each file waits here until the test calls its resolver, so the state between the two
        // arrivals can be looked at.
        await new Promise<void>((resolve) => arrive.push(resolve));
        const rest = { filename: "", mimeType: "", contentSize: 0, uploadAt: "", type: "form" };
        wish!.onArrived!({ galleryId, ...rest } as never);
      }
      return [];
    },
  });
  const { question, check, place } = show({ type: "UPLOAD_IMAGE" });
  place.querySelector("button")!.click();
  await vi.waitFor(() => expect(arrive).toHaveLength(1));
  expect(check.isUploading).toBe(true);
  arrive[0]!();
  await vi.waitFor(() => expect(arrive).toHaveLength(2));
  expect([question.values, check.isUploading]).toEqual([["one"], true]);
  arrive[1]!();
  await vi.waitFor(() => expect(check.isUploading).toBe(false));
  expect(question.values).toEqual(["one", "two"]);
});
