/*
 * Builds the dialog controller with two elements, one of them nameless, and reads the titles that
 * it offers.
 */
import { expect, test } from "vitest";
import { ChooseElementController } from "./choose-element.controller";

test("an element without a title has its number", () => {
  const dialog = new ChooseElementController(
    {
      elementList: [
        { value: "a", title: "Works council" },
        { value: "b", title: "" },
      ],
      dialogTitle: "common.label.select",
      emptyTitleKey: "common.label.date",
    },
    () => {},
  );
  // The number is the place in the whole list, counted from 1.
  expect(dialog.elements.map(({ title }) => title)).toEqual([
    "Works council",
    "common.label.date\u00a02",
  ]);
});
