/*
 * Runs saveCompany against a back end that is reduced to one variable: loading answers a copy of
 * it, and saving replaces it. Edits start from COMPANY, the record as the app knows it, while the
 * stored one may have moved on, which plays the changes of others. The checks look at what was
 * stored or sent, and at whether the edited record still counts as changed.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { EditedRecord } from "@/base/records/edited-record";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { TenantDataService } from "@/base/tenant/tenant-data.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { Config } from "@/config";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { saveCompany } from "./save-settings";

const COMPANY = { appKey: "corvane", tenantKey: "corvane", title: "Corvane", supportPhone: "1" };

/** The record as the back end has it. */
let stored: TenantProperties;
const save = vi.fn(async (properties: TenantProperties) => (stored = properties));
const error = vi.fn();

beforeEach(() => {
  // This version is compared with the one that saved last, and written into what is saved.
  Config.AppVersion = "3.27.35";
  stored = { ...COMPANY };
  vi.clearAllMocks();
  provide(TenantDataService, {
    // A copy, so that work on a loaded record cannot change the stored one without a save.
    getTenantPropertiesFromServerViaTenantKey: async () => structuredClone(stored),
  });
  provide(TenantConfigurationService, {
    getTenantProperties: () => COMPANY,
    saveTenantProperties: save,
  });
  provide(NotificationFactory, {
    showWithSpinner: vi.fn(),
    success: vi.fn(),
    error,
    // Asks at once and hands the answer on.
    interruptedBy: (question) => question(),
  });
  // Passes the promise through, so a refused save still arrives as a rejection and ends as false.
  provide(ServerErrorService, { told: (_text, answer) => answer });
});

test("two administrators who edit the company at once keep what each has changed", async () => {
  // Both start with the title "Corvane" and the phone "1". If the second save sent its whole
  // draft, it would put the old title back.
  const [one, other] = [new EditedRecord(COMPANY), new EditedRecord<TenantProperties>(COMPANY)];
  one.draft.title = "Corvane & Friends";
  other.draft.supportPhone = "2";
  await saveCompany(one);
  await saveCompany(other);
  expect(stored).toMatchObject({ title: "Corvane & Friends", supportPhone: "2" });
  expect([one.hasChanges, other.hasChanges]).toEqual([false, false]);
});

// Seen from 3.27.35, the newer 3.28.0 blocks saving, while 3.27.99 differs in the last part only
// and does not. A record without a version may be saved too.
test.each([
  ["3.28.0", false],
  ["3.27.99", true],
  [undefined, true],
])("what version %s has saved last may be saved: %s", async (lastSavedAppVersion, isSaved) => {
  const others = { a: 1, b: 2 };
  stored.frontendProperties = { lastSavedAppVersion, headingFont: "Kreon", ...others };
  const edited = new EditedRecord<TenantProperties>(COMPANY);
  edited.draft.title = "New";
  await saveCompany(edited);
  expect([save.mock.calls.length, error.mock.calls.length]).toEqual(isSaved ? [1, 0] : [0, 1]);
  expect(edited.hasChanges).toBe(!isSaved);
  if (!isSaved) return;
  // JSON leaves out the fonts that are undefined. The unknown a and b are gone because only known
  // properties are written.
  const sent = JSON.parse(JSON.stringify(stored.frontendProperties));
  expect(sent).toEqual({ lastSavedAppVersion: "3.27.35", headingFont: "Kreon" });
});

test("nothing is saved over what a newer app saves while the question about a text waits", async () => {
  // The title now differs from both COMPANY and the draft, so there is something to ask about.
  stored.title = "Theirs";
  provide(VlPopupService, {
    confirm: (async () => {
      // The version changes while the question is open. Despite the yes, nothing may be sent, so a
      // check made before the question is not enough.
      stored.frontendProperties = { lastSavedAppVersion: "3.28.0" };
      return true;
    }) as never,
  });
  const edited = new EditedRecord<TenantProperties>(COMPANY);
  edited.draft.title = "Mine";
  expect([await saveCompany(edited), save.mock.calls, edited.hasChanges]).toEqual([
    false,
    [],
    true,
  ]);
});
