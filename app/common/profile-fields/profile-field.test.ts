/*
 * Runs the profile fields of a form through typing, picking and storing, with the session, the
 * company's fields, the dialogs and the back end replaced through `provide`. `make` numbers the
 * fields from 1, so the first one reads and writes `custom1` of the record. Values go in through
 * `pick`, `pickDate` or `pickAttributes` and come out through `field`, `valueToStore` or
 * `valuesToStore`. Fakes have to be provided before the code that injects them runs.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { AppSystemService, type NamedProfileField } from "@/base/tenant/app-system.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { provide } from "@/registry";
import { VlPickerService } from "@/ui/date/picker/vl-picker.service";
import { pickAttributes, pickDate } from "./pick-value";
import { makeProfileFields, type ProfileField, valuesToStore } from "./profile-field";
import { ProfileFieldDataService } from "./profile-field-data.service";
import type { ProfileValues } from "./profile-values";

/**
 * Read anew at each call of `signedIn`, so a test can sign the person out after its field is made.
 */
let isSignedIn: boolean;

beforeEach(() => {
  vi.useFakeTimers();
  isSignedIn = true;
  provide(UserService, {
    signedIn: () => isSignedIn,
    hasRoleAdmin: () => false,
    hasRoleAdminOrSuperior: () => false,
  });
});

function make(
  configs: Partial<NamedProfileField>[],
  record: ProfileValues = {},
  ignoreRequired?: true,
): ProfileField[] {
  // Only the list of fields is replaced, so who may read or write is still decided by the real
  // service, for a person without any role who looks at their own profile.
  const system = new AppSystemService();
  system.getUserProfileCustomFields = () =>
    configs.map((config, index) => ({
      customFieldId: String(index + 1),
      type: "text",
      customFieldConfigDisplayName: "Field",
      ...config,
    })) as NamedProfileField[];
  provide(AppSystemService, system);
  return makeProfileFields(record, { isUserHimself: true, ignoreRequired });
}

const attribute = (id: string, position: number, isForAdmins = false) => ({
  multiSelectAttributeId: id,
  position,
  names: { en: id },
  writeProtection: isForAdmins ? (["ADMIN"] as ["ADMIN"]) : [],
});

test.each<[NamedProfileField["type"], typed: string, stored: string | undefined, error?: string]>([
  ["number", "2.50", "2.5"],
  ["number", "0.0000001", "0.0000001"],
  ["number", "-007", "-7"],
  ["number", "", ""],
  ["number", "1,234", "", "number"],
  ["number", "9999999999999999", "9999999999999999", "number_max"],
  ["date", "", undefined],
  ["text", " ", ""],
  ["email", "ann@corp", "ann@corp", "email"],
  ["email", "ann@corp.example ", "ann@corp.example"],
  ["url", "corp.example", "corp.example", "url"],
  ["url", "javascript:alert(1)", "javascript:alert(1)", "url"],
  ["url", "https://corp.example/a", "https://corp.example/a"],
])("a %s that is typed as %j is stored as %j; wrong: %s", (type, typed, stored, error) => {
  // The record starts with 1, which no row types, so even an empty value is a change and reaches
  // `valuesToStore`. A cleared date becomes undefined there, while a blank text is trimmed to an
  // empty string.
  const [field] = make([{ type }], { custom1: "1" });
  field!.pick(typed);
  expect(field!.field.shownError).toBe(error);
  // A stored value is compared only in the rows that expect no error.
  if (!error) expect(valuesToStore([field!], {})).toEqual({ custom1: stored });
});

test("a field shows as soon as the value is chosen on which it depends, and asks only then", () => {
  const [choice, dependent] = make([
    { type: "multi-select", multiSelectAttributes: [attribute("34", 1), attribute("345", 2)] },
    { type: "date", mandatory: true, visibility: { "1": ["34"] } },
  ]);
  // The text 345 contains 34, but `chosenIds` splits at commas and whole ids are compared, so the
  // date stays hidden. Its check passes although it is mandatory and empty, because the rules of a
  // hidden field are not applied.
  choice!.pick("345");
  expect([dependent!.isVisible, dependent!.field.check()]).toEqual([false, true]);
  // Now 34 is one of two ids, and one match is enough. The date reads what is typed in the other
  // field, not the record, so it shows without being made again and misses its value.
  choice!.pick("34,345");
  expect([dependent!.isVisible, dependent!.field.check()]).toEqual([true, false]);
  dependent!.pick("2026-12-24");
  expect(dependent!.field.check()).toBe(true);
});

test("nobody has to fill in what they cannot change, and who invites only the second factor", () => {
  // Makes one mandatory field without a value, so the check fails exactly when the field is
  // required.
  const isFine = (config: Partial<NamedProfileField>, ignoreRequired?: true) =>
    make([{ mandatory: true, ...config }], {}, ignoreRequired)[0]!.field.check();
  expect(isFine({})).toBe(false);
  expect(isFine({ writeProtection: ["ADMIN"] })).toBe(true);
  // Writable, since `make` says that the profile is the person's own.
  expect(isFine({ writeProtection: ["ADMIN_AND_SELF"] })).toBe(false);
  expect(isFine({}, true)).toBe(true);
  expect(isFine({ multiFactorAuth: true }, true)).toBe(false);
});

test("what is not changed goes back as it came, also what the person may not see", () => {
  // The number would lose its zeros if it were written anew, and the second value breaks the rule
  // for e-mail addresses. Both have to survive, because an untouched field returns its stored text
  // and its format rule accepts the initial value.
  const record = { custom1: "007", custom2: "wrong", custom3: '{"latitude":1}', custom4: "secret" };
  const fields = make(
    [
      { type: "number" },
      { type: "email" },
      { type: "longitude-latitude" },
      { readProtection: ["ADMIN"] },
    ],
    record,
  );
  expect(fields.map(({ isVisible }) => isVisible)).toEqual([true, true, true, false]);
  expect(fields.every(({ field }) => field.check())).toBe(true);
  expect(valuesToStore(fields, record)).toEqual(record);
  // Field 5 is in the record as it is now but not among the fields of the form. `valuesToStore`
  // starts from that record and drops only fields known to be switched off, so the value stays.
  const present = { ...record, custom5: "of a field that somebody has added meanwhile" };
  expect(valuesToStore(fields, present)).toEqual(present);
});

test("a picker that closes without a day leaves what is stored, be it a day or not", async () => {
  // Hands back the date it was opened with, as if nothing had been chosen.
  provide(VlPickerService, { selectDate: async (date) => date });
  for (const custom1 of ["1990-06-04", "4.6. or so"]) {
    const [field] = make([{ type: "date" }], { custom1 });
    await pickDate(field!, new Event("click"));
    expect(field!.valueToStore).toBe(custom1);
  }
});

test("values are chosen in the company's order, and some only by administrators", async () => {
  // Ticks every option, even the disabled one, and returns them in the order in which they were
  // offered.
  const showMultiSelect = vi.fn<VlModalService["showMultiSelect"]>(async (parameters) =>
    parameters!.selectOptions.map((option) => ({ ...option, isChecked: true })),
  );
  provide(VlModalService, { showMultiSelect });
  // Listed against their positions: 12 has position 1 and must come first, both in the dialog and
  // in the stored text.
  const multiSelectAttributes = [attribute("3", 2), attribute("12", 1, true)];
  const [field] = make([{ type: "multi-select", multiSelectAttributes }], { custom1: "12" });
  await pickAttributes(field!);
  expect(showMultiSelect.mock.calls[0]![0]!.selectOptions).toEqual([
    { value: "12", description: "12", isChecked: true, disabled: true },
    { value: "3", description: "3", isChecked: false, disabled: false },
  ]);
  expect(field!.valueToStore).toBe("12,3");
});

test("of a value that only one may have, the latest answer counts", async () => {
  // Holds the open requests by the value they ask about, so the test decides when and in which
  // order they are answered.
  const answers: Record<string, (status: number) => void> = {};
  provide(ProfileFieldDataService, {
    validateUniqueValueCustomField: (_id, value) =>
      new Promise((resolve, reject) => {
        answers[value] = (status) =>
          status === 200
            ? resolve({})
            : reject(new RequestFailure(status, {}, {}, { method: "PUT", url: "" }));
      }),
  });
  const [field] = make([{ unique: true }], { custom1: "mine" });
  const errorAfter = async (value: string, status: number) => {
    answers[value]!(status);
    await vi.advanceTimersByTimeAsync(0);
    return field!.field.error;
  };
  field!.pick("first");
  // Both requests are open by now without any time having passed: `pick` also leaves the field, so
  // the delay of 500 ms is not waited for.
  field!.pick("second");
  expect(await errorAfter("second", 409)).toBe("taken");
  // The late answer is about a value that is no longer in the field, so it must not lift the error
  // of the second one.
  expect(await errorAfter("first", 200)).toBe("taken");
  // Trimmed, this is the stored value again, so nobody is asked. The list of requests below has no
  // entry for it.
  field!.pick("mine ");
  expect(field!.field.error).toBeUndefined();
  field!.pick("third");
  // Only a conflict counts as taken. A check that fails for another reason does not hold the
  // person up.
  expect(await errorAfter("third", 500)).toBeUndefined();

  isSignedIn = false;
  field!.pick("newcomer");
  expect(Object.keys(answers)).toEqual(["first", "second", "third"]);
  // Without a session no request is made, so the refusal of the back end is the only way to learn
  // that the value is taken.
  field!.markAsTaken();
  expect(field!.field.error).toBe("taken");
});
