/*
 * Checks how the columns of a sheet find their fields, how texts become values of a choice, which
 * errors stop an import, and what survives storing or a later file. Each test builds an
 * `EditedImport` from a row of names and rows of cells, and then changes its columns directly, as
 * a user's choice would. The fields are loaded anew before each test from the app's English and
 * German texts and a few profile fields.
 */
import { beforeEach, expect, test } from "vitest";
import { setTable, useTables } from "@/base/language/texts";
import { AppSystemService } from "@/base/tenant/app-system.service";
import type { UserImport } from "@/common/users/user-import";
import { provide } from "@/registry";
import germanTexts from "../../../../../public/i18n/json/ui-de.json";
import englishTexts from "../../../../../public/i18n/json/ui-en.json";
import { EditedImport } from "./edited-import";
import { type ImportField, loadImportFields } from "./import-fields";

/**
 * The positions run against the order of the list. "12" is the field with `refId`, which a test
 * below expects to be recommended.
 */
const PROFILE_FIELDS = [
  {
    customFieldId: "7",
    type: "multi-select",
    names: { en: "Department", de: "Abteilung" },
    multiSelectAttributes: [
      { multiSelectAttributeId: "71", position: 2, names: { en: "Sales", de: "Vertrieb" } },
      { multiSelectAttributeId: "72", position: 1, names: { en: "Support", de: "Hilfe" } },
    ],
  },
  { customFieldId: "12", type: "text", names: { en: "Personnel number" }, refId: true },
  { customFieldId: "13", type: "date", names: { en: "Birthday" } },
  // Named as one of the app's own fields.
  { customFieldId: "14", type: "text", names: { en: "Phone" } },
];

/**
 * Filled only in `beforeEach`. The tables of `test.each` are evaluated earlier, so they hold the
 * fields' values as strings and not the fields.
 */
let fields: ImportField[];

beforeEach(async () => {
  // The texts have to be there before `loadImportFields`. German is needed although only English
  // is in use: "Nachname" must be recognised as well.
  setTable("en", englishTexts);
  setTable("de", germanTexts);
  for (const code of ["cs", "es", "fr", "it", "pl", "pt", "ru", "uk"]) setTable(code, {});
  await useTables(["en"]);
  provide(AppSystemService, {
    getUserProfileCustomFields: () =>
      PROFILE_FIELDS.map((field) => ({
        ...field,
        customFieldConfigDisplayName: field.names.en,
      })) as never,
  });
  fields = await loadImportFields();
});

/** The first row names the columns. */
function read([columns, ...rows]: [string[], ...string[][]]): EditedImport {
  return EditedImport.fromSheet("staff.csv", { columns, rows }, fields);
}

/** As the back end stores and answers it. */
async function stored(edited: EditedImport): Promise<UserImport> {
  // JSON drops keys that are undefined but keeps empty strings. An open value thus comes back
  // without an `id`, and one that is not to be imported with `""`.
  return JSON.parse(JSON.stringify({ ...(await edited.toRequest()), id: "i1", state: "DRAFT" }));
}

const field = (value: string) => fields.find((one) => one.value === value)!;

// Names are compared trimmed and in lower case. "phone" fits two fields, and the later one, the
// profile field, wins. The last row has the right name, but "move" is no action, so the column
// stays unassigned.
test.each([
  { name: " E-MAIL Address ", value: "login-email-address" },
  { name: "Vorname", value: "firstname" },
  { name: "Nachname", value: "lastname" },
  { name: "custom12", value: "12" },
  { name: "ABTEILUNG", value: "7" },
  { name: "Login mobile number", value: "login-phone-number" },
  { name: "Handynummer für die Anmeldung", value: "login-phone-number" },
  { name: "phone", value: "14" },
  { name: "Email (private)", value: "" },
  { name: "Action", value: "action" },
  { name: "Action", value: "", cell: "move" },
])(
  "a column named $name with '$cell' is assigned to '$value'",
  ({ name, value, cell = "create" }) => {
    const [column] = read([[name], [cell]]).columns;
    expect(column!.field.value).toBe(value);
  },
);

test("each text of a choice is one value, and only a name as it is written means one", () => {
  const [column] = read([["Department"], ["Sales; Hilfe"], ["Hilfe"], ["sales;"]]).columns;
  // "sales;" splits into "sales" and an empty text, hence the first entry. Sorting goes by code
  // units, which puts "Sales" before "sales".
  expect(column!.values).toEqual([
    { original: "", id: undefined },
    { original: "Hilfe", id: "72" },
    { original: "Sales", id: "71" },
    { original: "sales", id: undefined },
  ]);
  expect(column!.warning).toMatch(/please assign manually: <empty>, sales$/);
  // "Hilfe" is the German name of "72", and the preview shows it in the language in use.
  expect(column!.previewOf(0)).toBe("Sales; Support");
  expect(column!.previewOf(2)).toBe("");
});

test("what was chosen comes back from the back end, also that something is not imported", async () => {
  const edited = read([
    ["Nr.", "Surname", "Department", "Note"],
    ["1", "Berg", "Sales; Lager", ""],
    ["", "Müller", "Lager 2", "=1+1"],
  ]);
  // Its values are sorted: "Lager", "Lager 2", "Sales". The first gets `""`, a decision not to
  // import it, while "Lager 2" stays undecided.
  const department = edited.columns[2]!;
  department.values[0]!.id = "";
  const again = EditedImport.fromServer(await stored(edited), fields);
  expect(await again.toRequest()).toEqual(await edited.toRequest());
  expect(again.columns[2]!.values).toEqual([
    { original: "Lager", id: "" },
    { original: "Lager 2", id: undefined },
    { original: "Sales", id: "71" },
  ]);
  // No cell gets into another row or column.
  expect((await again.toRequest()).records[1]!.data).toEqual([
    { fieldId: "1", value: "Müller" },
    { fieldId: "2", value: "Lager 2" },
    { fieldId: "3", value: "=1+1" },
  ]);
});

test("an import without a complete column of surnames does not go on", () => {
  const edited = read([
    ["Surname", "Nachname"],
    ["Berg", "Berg"],
    ["", "Müller"],
  ]);
  const [first, second] = edited.columns;
  // Both columns are taken for the surname, but only the first has an empty cell.
  expect(first!.error).toBe("Error: This field does not allow empty values");
  expect(edited.hasErrors).toBe(true);
  expect(edited.sharedFields).toEqual([field("lastname")]);
  first!.assign(field(""));
  expect(edited.sharedFields).toEqual([]);
  // The other one is still there.
  expect(edited.missingFields).toEqual([]);
  // Leaving out the first column also removes its error, as empty cells are judged by the field
  // assigned.
  expect(edited.hasErrors).toBe(false);
  second!.assign(field(""));
  expect(edited.missingFields).toEqual([field("lastname")]);
  expect(edited.hasErrors).toBe(true);
  expect(edited.recommendedFields).toEqual([field("12")]);
});

test("an action that nobody knows is named", () => {
  // "What" names no field, so the action is assigned by hand. "create" is valid in any case and
  // the empty cell is passed over, which makes "MOVE" the first wrong one, named as it was
  // written.
  const [column] = read([["What"], ["create"], [""], ["MOVE"], ["go"]]).columns;
  column!.assign(field("action"));
  expect(column!.error).toMatch(/^Invalid action \(.*\): MOVE$/);
});

test.each([
  { day: "2023-08-09", isWrong: false },
  { day: "", isWrong: false },
  { day: "2023-8-9", isWrong: true },
  { day: "2023-02-31", isWrong: true },
  { day: "09.08.2023", isWrong: true },
])("'$day' in a column of days is wrong: $isWrong", ({ day, isWrong }) => {
  // "2023-02-31" has the right pattern, yet it is no day of the calendar. An empty cell is no
  // wrong date.
  expect(
    read([
      ["Birthday", "x"],
      [day, "1"],
    ]).wrongDate,
  ).toBe(isWrong ? day : undefined);
});

test("a file with its columns in another order takes over what they meant the last time", async () => {
  const before = read([
    ["Dept", "Name"],
    ["Lager", "Berg"],
    ["Sales", "Okafor"],
  ]);
  before.columns[0]!.assign(field("7"));
  // "Lager" comes before "Sales" in the values, so this decides about "Lager", which no name
  // matches.
  before.columns[0]!.values[0]!.id = "72";
  const columns = ["Surname", "Name", "Dept"];
  const rows = [
    ["Müller", "x", "Lager"],
    ["Haddad", "y", "Support"],
  ];
  const { definitions } = await stored(before);
  const next = EditedImport.fromSheet("next.csv", { columns, rows }, fields, definitions);
  // "Surname" is new and found by its name. "Name" was not imported before and stays so, and
  // "Dept" is found again although it has moved.
  expect(next.columns.map((column) => column.field.value)).toEqual(["lastname", "", "7"]);
  // "Lager" keeps the earlier choice. "Support" did not occur then and is matched by its name.
  expect(next.columns[2]!.values).toEqual([
    { original: "Lager", id: "72" },
    { original: "Support", id: "72" },
  ]);
});

test("columns of one name keep what each of them meant the last time", () => {
  const columns = ["Name", "Name"];
  const rows = [["Berg", "Ida"]];
  const before = read([columns, ...rows]);
  before.columns[0]!.assign(field("lastname"));
  before.columns[1]!.assign(field("firstname"));
  const earlier = before.columns.map(({ definition }) => definition);
  // Each earlier definition is used up by the column that takes it. Otherwise both columns would
  // become the surname.
  const next = EditedImport.fromSheet("next.csv", { columns, rows }, fields, earlier);
  expect(next.columns.map((column) => column.field.value)).toEqual(["lastname", "firstname"]);
});
