/*
 * Runs the real dialog controller and the real translation service against doubles for tenant,
 * session, profile and notifications. The doubles read isSignedIn and languageTranslationEnabled
 * when they are asked, so a test sets both flags before it constructs the dialog. The cases cover
 * changing the app language, choosing a translation language whose save fails, and looking up the
 * translation language for one person after another.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { setTable, useTables } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { VlTranslationService } from "@/common/translation/vl-translation.service";
import { ProfileEditsService } from "@/common/users/profile-edits.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import english from "../../../../public/i18n/json/ui-en.json";
import { ChooseLanguageController } from "./chooselanguage.controller";

/**
 * Anna has stored a translation language and Tom has none, so for him the device has to decide.
 */
const anna = { user: { languageTranslation: "pl" } } as UserWrapper;
const tom = { user: {} } as UserWrapper;
const getCurrentUser = vi.fn(async () => anna);
const updateUserLanguage = vi.fn(async () => undefined);
const updateUserTranslationLanguage = vi.fn<ProfileEditsService["updateUserTranslationLanguage"]>();
const setLanguageAndNotify = vi.fn();
const unexpectedError = vi.fn();
const close = vi.fn();
let isSignedIn: boolean;
let languageTranslationEnabled: boolean;

beforeEach(async () => {
  vi.clearAllMocks();
  // Tests overwrite both flags, so each one starts again as signed in and with translation.
  [isSignedIn, languageTranslationEnabled] = [true, true];
  setTable("en", english);
  await useTables(["en"]);
  // The order is deliberately not that of the texts shown, and zh-CN is missing from the expected
  // choices. One list thus checks both the sorting and the dropping of codes without a native
  // name.
  const languageTranslations = ["pl", "zh-CN", "de", "cs"];
  provide(TenantConfigurationService, {
    getTenantProperties: () =>
      ({ languageTranslationEnabled, languageTranslations }) as TenantProperties,
  });
  provide(UserService, { signedIn: () => isSignedIn });
  provide(VlLanguageService, { getLanguage: () => "en", setLanguageAndNotify });
  provide(UserCacheService, { currentUser: anna, getCurrentUser });
  provide(ProfileEditsService, { updateUserLanguage, updateUserTranslationLanguage });
  provide(NotificationFactory, {
    showWithSpinner: vi.fn(),
    success: vi.fn(),
    hide: vi.fn(),
    unexpectedError,
  });
});

// The profile is written only for somebody signed in. The dialog stays open only in the last row,
// where a translation language can still be chosen.
test.each([
  { signedIn: false, translates: true, saves: false, closes: true },
  { signedIn: true, translates: false, saves: true, closes: true },
  { signedIn: true, translates: true, saves: true, closes: false },
])("a new language: $signedIn, $translates", async ({ signedIn, translates, saves, closes }) => {
  // Must come before the constructor, which works out once whether translation is offered.
  [isSignedIn, languageTranslationEnabled] = [signedIn, translates];
  await new ChooseLanguageController({}, close).setLanguage("de");
  expect(setLanguageAndNotify).toHaveBeenCalledWith("de");
  expect(updateUserLanguage).toHaveBeenCalledTimes(saves ? 1 : 0);
  expect(close).toHaveBeenCalledTimes(closes ? 1 : 0);
});

test("texts are translated into a language that has a name, or into that of the device", async () => {
  // The company does not offer Portuguese, so the entry for the device is expected to name English
  // instead.
  vi.spyOn(navigator, "language", "get").mockReturnValue("pt-BR");
  const dialog = new ChooseLanguageController({}, close);
  expect(dialog.selectedLanguageForTranslation).toBe("pl");
  expect(dialog.possibleLanguagesForTranslation).toEqual([
    { value: "", text: "Device language 'English'" },
    { value: "cs", text: "čeština, český jazyk (Czech)" },
    { value: "de", text: "Deutsch (German)" },
    { value: "pl", text: "język polski, polszczyzna (Polish)" },
  ]);

  // Fails a single save. Later calls get the usual double again.
  updateUserTranslationLanguage.mockRejectedValueOnce(new Error("500"));
  // Not awaited yet, so that the next line sees the choice while its save is still running. The
  // empty value must already hide the stored "pl".
  const saving = dialog.changeLanguageForTranslation("");
  expect(dialog.selectedLanguageForTranslation).toBe("");
  await saving;
  // After the failure the pending choice is gone, and Anna's stored language shows again.
  expect(dialog.selectedLanguageForTranslation).toBe("pl");
  expect(unexpectedError).toHaveBeenCalledOnce();
});

test("nobody gets the translations of who was signed in before, nor an old failure", async () => {
  vi.spyOn(navigator, "language", "get").mockReturnValue("de-AT");
  const translation = inject(VlTranslationService);
  // Three lookups in a row: the first rejects, the second finds Anna's "pl", the third finds Tom
  // without a language and takes "de" from de-AT. Keeping the failure or Anna's answer would break
  // one of the later two.
  getCurrentUser.mockRejectedValueOnce(new Error("offline"));
  await expect(translation.getUserTranslateToLanguage()).rejects.toThrow();
  expect(await translation.getUserTranslateToLanguage()).toBe("pl");
  getCurrentUser.mockResolvedValueOnce(tom);
  expect(await translation.getUserTranslateToLanguage()).toBe("de");
});
