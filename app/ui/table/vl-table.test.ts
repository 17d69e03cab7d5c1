/*
 * Mounts the whole table in a page, uses it by clicks and typing, and reads what it draws. The
 * window's height is mocked before mounting, since the number of rows on a page follows from it.
 * One helper does this and returns what the tests need to act on the table and look at it.
 */
import { Quasar } from "quasar";
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { createApp, h, nextTick, shallowRef } from "vue";
import { setTable, useTables } from "@/base/language/texts";
import { Config } from "@/config";
import type { TableColumn } from "./table-column";
import VlTable from "./vl-table.vue";

interface File {
  id: string;
  size: number;
}
const COLUMNS: TableColumn<File>[] = [
  { id: "name", title: "Name", kind: "name", filter: "text", value: ({ id }) => id },
  { id: "size", title: "Size", kind: "number", filter: "list", value: ({ size }) => size },
];
/**
 * Sizes go 0, 1, 2 and round again, so that many rows tie when sorted by size.
 */
const files = (count: number) =>
  Array.from({ length: count }, (_, index): File => ({ id: `f${index + 1}`, size: index % 3 }));

beforeEach(async () => {
  vi.spyOn(document.documentElement, "clientWidth", "get").mockReturnValue(1280);
  setTable("test", { "table.label.info": "_START_-_END_/_TOTAL_", "common.text.all": "All" });
  await useTables(["test"]);
});

function show(height: number) {
  vi.spyOn(document.documentElement, "clientHeight", "get").mockReturnValue(height);
  const rows = shallowRef(files(60));
  const opened: string[] = [];
  // It hangs in the document because only elements there can take the focus.
  const page = document.body.appendChild(document.createElement("div"));
  const app = createApp(() =>
    h(
      VlTable<File>,
      {
        title: "Files",
        rows: rows.value,
        columns: COLUMNS,
        withExport: true,
        onOpen: ({ id }) => opened.push(id),
      },
      { size: ({ row }: { row: File }) => [row.size, h("a", "Download")] },
    ),
  );
  app.use(Quasar).mount(page);
  onTestFinished(() => app.unmount());
  const find = <T extends HTMLElement>(selector: string) => page.querySelector<T>(selector)!;
  const names = () => [...page.querySelectorAll("tbody th")].map((cell) => cell.textContent);
  // Vue draws a change in a later tick, so a test must await this before it looks.
  const press = async (selector: string) => {
    find(selector).click();
    await nextTick();
  };
  const type = async (selector: string, text: string) => {
    const field = find<HTMLInputElement>(selector);
    field.value = text;
    // Setting a value by code fires no event. A select gets a change, a text field an input.
    field.dispatchEvent(new Event(field.tagName === "SELECT" ? "change" : "input"));
    await nextTick();
  };
  return { rows, opened, find, names, press, type };
}

// 700 is past the limit of 690 and below 770, which gives 5 rows. 1200 is past all limits and
// gives 10, which the lengths then hold only once.
test.each([
  [700, 5, "5 10 25 50 100 All"],
  [1200, 10, "10 25 50 100 All"],
])("a window %i pixels high has room for %i rows", (height, count, lengths) => {
  const { find, names } = show(height);
  expect(names()).toHaveLength(count);
  const options = [...find("select").children].map((option) => option.textContent!.trim());
  expect(options.join(" ")).toBe(lengths);
});

test("new rows leave the reader on the page; a new order begins at the first one", async () => {
  const { rows, find, names, press } = show(700);
  await press("footer [aria-label$=next]");
  await press("footer [aria-label$=next]");
  expect(names()[0]).toBe("f11");
  rows.value = files(70);
  await nextTick();
  expect([names()[0], find("[role=status]").textContent]).toEqual(["f11", "11-15/70"]);

  await press("thead th:nth-of-type(2) button");
  // The files of size 0 are f1, f4, f7 and so on, and ties keep their order. Descending, those of
  // size 2 come first: f3, then f6.
  expect(names()[1]).toBe("f4");
  expect(find("[aria-sort=ascending]").textContent).toContain("Size");
  await press("thead th:nth-of-type(2) button");
  expect(names()[1]).toBe("f6");
});

test("what somebody types in a filter narrows the rows, and the field keeps its place", async () => {
  const { find, names, type } = show(1200);
  const field = find("thead [type=text]");
  field.focus();
  await type("thead [type=text]", "f11");
  expect(names()).toEqual(["f11"]);
  // It must be the same element, still focused: a field drawn anew would lose the focus while
  // somebody types.
  expect([find("thead [type=text]"), document.activeElement]).toEqual([field, field]);
});

test("a tap anywhere on a row opens it, but not one on what the row offers", async () => {
  const { opened, press } = show(700);
  await press("tbody td:last-child");
  await press("tbody th button");
  await press("tbody a");
  // The first two presses open the row once each, though the button lies inside the row; the link
  // opens nothing.
  expect(opened).toEqual(["f1", "f1"]);
});

test("phones and tablets export nothing", () => {
  const offers = () => show(700).find("header")?.textContent;
  expect(offers()).toContain("Excel");
  Config.isMobileOrTablet = true;
  expect(offers()).not.toContain("Excel");
  // The tests share Config, so it is set back.
  Config.isMobileOrTablet = false;
});
