/*
 * Checks with mocked services that a switch is saved on top of what the server holds now, that it
 * falls back when saving fails, and that a document without stored texts can still be opened for
 * editing. The two mocks at the top are shared by the tests and reset before each of them.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { TenantDataService } from "@/base/tenant/tenant-data.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { AppConfigurationLegalController } from "./appconfiguration-legal.controller";
import { LEGAL_DOCUMENTS } from "./legal-documents";

const COMPANY = { appKey: "corvane", tenantKey: "corvane", title: "Corvane" };

/**
 * Outside beforeEach, so that each test can decide how saving ends and look at what was sent.
 */
const save = vi.fn<(record: TenantProperties) => Promise<TenantProperties>>();
const showEditRichText = vi.fn();

beforeEach(() => {
  // Calls are forgotten as well. Otherwise the second case of the last test would count two
  // openings of the editor instead of one.
  vi.resetAllMocks();
  provide(TenantConfigurationService, {
    getTenantProperties: () => COMPANY,
    getAndNotifyTenantProperties: () => () => {},
    saveTenantProperties: save,
  });
  provide(TenantDataService, {
    // Somebody else has renamed the app since this page was opened.
    getTenantPropertiesFromServerViaTenantKey: async () => ({ ...COMPANY, title: "New" }),
  });
  provide(VlLanguageService, { getLanguage: () => "en" });
  provide(VlModalService, { showEditRichText });
  provide(NotificationFactory, { showWithSpinner: vi.fn(), success: vi.fn() });
  // Hands the answer on as it is, so a rejected promise still reaches the code that waits for it.
  provide(ServerErrorService, { told: (_text, answer) => answer });
});

test("a switch undoes nothing that others have saved, and is turned back when it is not saved", async () => {
  const vm = new AppConfigurationLegalController();
  // Only the next save fails. The one after it gets its own answer below.
  save.mockRejectedValueOnce(new Error());
  vm.edited.draft.hideDefaultPrivacy = true;
  await vm.saveSwitches();
  expect(vm.edited.draft.hideDefaultPrivacy).toBe(false);

  save.mockImplementation(async (record) => record);
  vm.edited.draft.explicitConfirmationOfLegalDocuments = true;
  await vm.saveSwitches();
  // The last call, because the one that failed has been recorded too.
  const [sent] = save.mock.lastCall!;
  expect(sent).toMatchObject({ title: "New", explicitConfirmationOfLegalDocuments: true });
  // The first switch was turned back after its failure, so it must not travel along with the
  // second.
  expect(sent).not.toHaveProperty("hideDefaultPrivacy");
});

test.each([null, undefined])(
  "a document of which the answer holds %s can be written",
  async (none) => {
    // The cast is for the compiler only. At run time the answer is null or undefined, as the case
    // says.
    const load = async () => none as null;
    await new AppConfigurationLegalController().edit({ ...LEGAL_DOCUMENTS[0]!, load });
    expect(showEditRichText).toHaveBeenCalledTimes(1);
  },
);
