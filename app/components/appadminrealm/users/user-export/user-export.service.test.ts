/*
 * Checks the spreadsheets by reading back the file that the service really writes, not by looking
 * at calls. The setup catches the Blob on its way to URL.createObjectURL, loads the English texts
 * and offers one multi-select field with two options. One test reads an export as an Excel
 * workbook, the other reads an import report as CSV text.
 */
import readExcelFile from "read-excel-file/universal";
import { beforeEach, expect, test, vi } from "vitest";
import { setTable, useTables } from "@/base/language/texts";
import { AppSystemService } from "@/base/tenant/app-system.service";
import type { UserExportData, UserImport } from "@/common/users/user-import";
import { inject, provide } from "@/registry";
import englishTexts from "../../../../../public/i18n/json/ui-en.json";
import { UserExportService } from "./user-export.service";

/**
 * Filled by the stub below when a file is generated, so a test has to await the service before it
 * reads this.
 */
let written: Blob;

beforeEach(async () => {
  vi.spyOn(URL, "createObjectURL").mockImplementation((file) => {
    written = file as Blob;
    return "blob:1";
  });
  setTable("en", englishTexts);
  await useTables(["en"]);
  const department = {
    customFieldId: "7",
    type: "multi-select",
    customFieldConfigDisplayName: "Department",
    multiSelectAttributes: [
      { multiSelectAttributeId: "71", names: { en: "Sales" } },
      { multiSelectAttributeId: "72", names: { en: "Support" } },
    ],
  };
  provide(AppSystemService, { getUserProfileCustomFields: () => [department] as never });
});

/**
 * The changes are spread last and therefore win over the defaults, which describe an enabled
 * person whose invitation has not been sent.
 */
function person(
  userState: string,
  changes: object = {},
  data: UserExportData["records"][0]["data"] = [],
) {
  const account = { userEnabled: true, userInvitationSent: false, userInvitationCode: "K7" };
  return { userState, userRole: "USER", data, ...account, ...changes };
}

test("an export holds what people are, and how far they have come", async () => {
  // The definitions are out of order on purpose: columns follow fieldId, so the surname comes
  // first. In "72,71,gone" the two known ids become names in the order given and the unknown one
  // is dropped. The field that no longer exists gets an empty heading and keeps its raw "72".
  const data: UserExportData = {
    definitions: [
      { fieldId: 1, type: "CUSTOM_FIELD", customFieldId: "7" },
      { fieldId: 0, type: "LASTNAME" },
      { fieldId: 2, type: "CUSTOM_FIELD", customFieldId: "no longer in use" },
    ],
    records: [
      person("CONFIRMED", { userRole: "ADMIN" }, [
        { fieldId: "0", value: "=1+1" },
        { fieldId: "1", value: "72,71,gone" },
        { fieldId: "2", value: "72" },
      ]),
      person("INVITED", { userRole: "SUPERIOR" }),
      person("INVITED", { userInvitationSent: true }),
      person("INVITED", { userEnabled: false }),
      person("LOST"),
    ],
  };
  await inject(UserExportService).generateExportFile(data);
  const [sheet] = await readExcelFile(await written.arrayBuffer());
  // Empty cells are read back as null, among them the code of the confirmed person.
  expect(sheet).toEqual({
    sheet: "User Export",
    data: [
      ["Surname", "Department", null, "Invitation code", "Onboarding status", "App role"],
      ["=1+1", "Support; Sales", "72", null, "Registered", "App Admin"],
      [null, null, null, "K7", "Created", "App Superior"],
      [null, null, null, "K7", "Invited", "Normal User"],
      [null, null, null, "K7", "Deactivated", "Normal User"],
      [null, null, null, "K7", "?", "Normal User"],
    ],
  });
});

test("a report is a file as the imported one, and what came of a row takes the place of unused columns", async () => {
  // The last imported place is 2, so the three closing columns take places 3 to 5 and "Note" at 3
  // disappears. "Lager" is no option of the department and still stays, because a report repeats
  // the names of the imported file.
  const report = {
    filename: "staff.csv",
    definitions: [
      { fieldId: 0, fieldName: "Nr.", type: "ID" },
      { fieldId: 1, fieldName: "Name", type: "LASTNAME" },
      { fieldId: 2, fieldName: "Abt.", type: "CUSTOM_FIELD", customFieldId: "7" },
      { fieldId: 3, fieldName: "Note", type: "NO_MAPPING" },
    ],
    records: [
      {
        data: [
          { fieldId: "0", value: "u1" },
          { fieldId: "1", value: "@Okafor" },
          { fieldId: "2", value: "Sales; Lager" },
          { fieldId: "3", value: "left" },
        ],
        code: "K7",
        state: "ERROR",
        errors: [
          { fieldNames: { en: "Surname" }, value: "Too long" },
          { fieldNames: {}, value: "Wrong" },
          { value: "Refused" },
        ],
      },
    ],
  } as unknown as UserImport;
  await inject(UserExportService).generateReportFile(report);
  expect((await written.text()).replace("\uFEFF", "").split("\r\n")).toEqual([
    '"ID","Surname","Department","Invitation Code","Import State","Import State Description"',
    `"u1","'@Okafor","Sales; Lager","K7","ERROR","1) Surname: Too long 2) unknown field: Wrong 3) Refused"`,
  ]);
});
