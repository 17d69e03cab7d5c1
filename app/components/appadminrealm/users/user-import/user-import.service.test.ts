/*
 * Checks how UserImportService behaves when a draft has changed on the server, has already been
 * started, holds a badly written date, or was created although the answer got lost. The service,
 * the fields and EditedImport are the real ones; the reader of spreadsheets, the requests and the
 * notifications are replaced. The tests look at what is sent and where the person is led.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { setTable } from "@/base/language/texts";
import { NO_ANSWER, RequestFailure } from "@/base/requests/http-client";
import { AppSystemService } from "@/base/tenant/app-system.service";
import type { UserImport } from "@/common/users/user-import";
import { inject, provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { type ImportRequest, UserImportDataService } from "./user-import-data.service";
import { UserImportService } from "./user-import.service";

// The text of the file becomes the single cell below "Born", so a test chooses the content of a
// sheet through the file it makes.
vi.mock("@/ui/spreadsheets/read-spreadsheet", () => ({
  UnreadableSpreadsheet: class {},
  readSpreadsheet: async (file: File) => ({ columns: ["Born"], rows: [[await file.text()]] }),
}));

/**
 * The custom field 13 is the birthday provided below. Month and day lack their leading zeros,
 * which is what the test of save relies on.
 */
const draft: UserImport = {
  id: "i1",
  filename: "staff.csv",
  state: "DRAFT",
  definitions: [{ fieldId: 0, fieldName: "Born", type: "CUSTOM_FIELD", customFieldId: "13" }],
  records: [{ data: [{ fieldId: "0", value: "2023-8-9" }] }],
} as unknown as UserImport;

const navigate = vi.fn();
const error = vi.fn();
const data = {
  loadUserImport: vi.fn(async () => draft),
  updateUserImportMetaData: vi.fn(),
  processImport: vi.fn(async () => ({})),
};

beforeEach(() => {
  vi.clearAllMocks();
  // loadImportFields asks for the texts of each available language, and empty tables are enough
  // for it here.
  for (const code of ["cs", "de", "en", "es", "fr", "it", "pl", "pt", "ru", "uk"]) {
    setTable(code, {});
  }
  const birthday = { customFieldId: "13", type: "date", names: { en: "Birthday" } };
  provide(AppSystemService, { getUserProfileCustomFields: () => [birthday] as never });
  provide(NavigationService, { navigate });
  provide(NotificationFactory, {
    showWithSpinner: vi.fn(),
    hide: vi.fn(),
    success: vi.fn(),
    error,
  });
  provide(UserImportDataService, data);
});

// In the first case the draft is refused for its state. In the second it is still a draft, but its
// column is no longer assigned as in the object held here.
test.each([
  { name: "started", now: { state: "DONE_RUN_WITHOUT_INVITATION" } as const },
  {
    name: "assigned in another way",
    now: { definitions: [{ fieldId: 0, fieldName: "Born", type: "NO_MAPPING" as const }] },
  },
])("an import that somebody else has $name meanwhile does not run", async ({ now }) => {
  const imports = inject(UserImportService);
  const edited = (await imports.resume("i1"))!;
  // Set after resume, so that resume gets the plain draft and only the check within start meets
  // the changed one.
  data.loadUserImport.mockResolvedValueOnce({ ...draft, ...now });
  expect(await imports.start(edited, false)).toBe(false);
  expect(data.processImport).not.toHaveBeenCalled();
  expect(error).toHaveBeenCalledOnce();
  // The person is led back to the list, as the draft held here is of no more use.
  expect(navigate).toHaveBeenCalledExactlyOnceWith("app-admin.main.user-import", {}, true);
});

test("an import that has been started is not started again by whoever comes back to it", async () => {
  const imports = inject(UserImportService);
  expect(await imports.start((await imports.resume("i1"))!, false)).toBe(true);
  // A successful start makes the service forget the draft, so this resume has to load it and finds
  // that it has run.
  data.loadUserImport.mockResolvedValueOnce({ ...draft, state: "DONE_RUN_WITHOUT_INVITATION" });
  expect(await imports.resume("i1")).toBeUndefined();
});

test("a day that is written in another way is told, and nothing is sent", async () => {
  const imports = inject(UserImportService);
  expect(await imports.save((await imports.resume("i1"))!)).toBe(false);
  expect(error).toHaveBeenCalledOnce();
  // The date is checked before any request of save.
  expect(data.updateUserImportMetaData).not.toHaveBeenCalled();
});

test("a file that is chosen again after a lost answer has one draft, and another one of its name its own", async () => {
  const drafts: UserImport[] = [];
  // Stands for a request whose outcome the browser never learns.
  const lost = new RequestFailure(NO_ANSWER, undefined, {}, { method: "POST", url: "" });
  const createUserImportMetaData = vi.fn(async (request: ImportRequest) => {
    // Stored before the failure is thrown: the draft has arrived, and only the answer is missing.
    drafts.push({ ...draft, ...request, id: `i${drafts.length + 1}` });
    if (drafts.length === 1) throw lost;
    return drafts.at(-1)!;
  });
  // Only report is needed, which begin calls for the lost answer.
  provide(ServerErrorService, { report: vi.fn() });
  provide(UserImportDataService, {
    // A copy, so that a list handed out earlier does not grow with the next draft.
    loadUserImports: async () => [...drafts],
    loadUserImport: async (id) => drafts.find((one) => one.id === id)!,
    createUserImportMetaData,
  });
  const choose = (day: string) => inject(UserImportService).begin(new File([day], "staff.csv"));
  expect(await choose("2023-08-09")).toBeUndefined();
  expect(await choose("2023-08-09")).toBe("i1");
  expect(await choose("2023-08-10")).toBe("i2");
  // Three choices, but two drafts: the second choice finds i1 with the same content, while the
  // third has the same name and another day.
  expect(createUserImportMetaData).toHaveBeenCalledTimes(2);
});
