/*
 * Runs TenantConfigurationService against a faked back end, session, update service, fonts and
 * language, and looks at what it leaves behind: the record, the keys that requests carry, the page
 * title, the stored record and the theme's colours. `start` builds the services anew before each
 * test, and once more within a test to play a second start of the app. A test sets `answer` before
 * it loads anything, and `isSignedIn` decides what the service does about sign-outs and the review
 * company.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { FontService } from "@/base/fonts/font.service";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { HttpClient, RequestFailure } from "@/base/requests/http-client";
import { onSignOut } from "@/base/session/sign-out";
import { UserService } from "@/base/session/user.service";
import { liveData, replaceInPlace } from "@/base/storage/stored-entry";
import { VlLocalSettings } from "@/base/storage/vl-local-settings";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { BASE_CONFIG } from "@/config";
import { forgetServices, inject, provide } from "@/registry";
import { TenantConfigurationService } from "./tenant-configuration.service";
import { TenantDataService } from "./tenant-data.service";
import type { TenantProperties } from "./tenant-properties";

const CORVANE: TenantProperties = { appKey: "corvane", tenantKey: "corvane", title: "Corvane" };
const BAKERY: TenantProperties = { appKey: "corvane", tenantKey: "bakery", title: "Bakery" };

/**
 * Waits for a timer, which runs after the promise callbacks already queued. The service starts
 * some work without awaiting it, such as the sign-out from a suspended company.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

/** What the back end answers next, whoever asks. */
let answer: (key: string) => Promise<TenantProperties>;
let isSignedIn: boolean;

beforeEach(() => {
  isSignedIn = false;
  // The service writes the current keys into this shared object, so they have to be set back
  // before each test.
  BASE_CONFIG.settings.serverTenantKey = "corvane";
  BASE_CONFIG.settings.serverAppKey = "corvane";
  start();
});

/** As a start of the app does it: what is stored stays. */
function start(): TenantConfigurationService {
  forgetServices();
  // The constructor of the service subscribes to events. Without this, a service from before would
  // still react, for instance by storing its own record at a sign-in; it has to happen before the
  // new one is built below.
  appEvents.clear();
  provide(TenantDataService, {
    // Looks up `answer` at the time of the call, so a test can replace it after the service was
    // built.
    getTenantPropertiesFromServerViaTenantKey: (key) => answer(key),
    getTenantPropertiesFromServerViaTenantName: (name) => answer(name),
  });
  provide(UserService, {
    signedIn: () => isSignedIn,
    signOut: async () => {
      isSignedIn = false;
      appEvents.emit("user:sign-out");
    },
  });
  provide(VlUpdateService, {
    onInterval: vi.fn(),
    onResumeOrOnline: vi.fn(),
    isOnline: () => true,
  });
  provide(FontService, {
    applyDefaultFont: vi.fn(),
    applyHeadingFont: vi.fn(),
    applyHeadingFontVariant: vi.fn(),
  });
  provide(VlLanguageService, { deactivateAdditionalFallbackLanguage: async () => undefined });
  return inject(TenantConfigurationService);
}

/** The company to which requests go, as the back end sees it. */
function addressed() {
  const headers = inject(HttpClient).defaultHeaders;
  return [headers["X-APP-KEY"], headers["X-TENANT-KEY"], BASE_CONFIG.settings.serverTenantKey];
}

test("listeners hear each change once, and the record is there at the next start", async () => {
  const tenant = inject(TenantConfigurationService);
  const titles: (string | undefined)[] = [];
  vi.stubGlobal("reportError", vi.fn());
  // Registered first, so that the titles below also show that a listener which throws does not
  // keep the next one from hearing.
  tenant.getAndNotifyTenantProperties(() => {
    throw new Error("a broken screen");
  });
  tenant.getAndNotifyTenantProperties(({ title }) => titles.push(title));
  answer = async () => ({ ...CORVANE });

  await tenant.getTenantPropertiesFromServerViaTenantKey("corvane");
  await tenant.refreshTenantProperties();
  answer = async () => ({ ...CORVANE, title: "Corvane AG" });
  await tenant.refreshTenantProperties();
  await settled();

  // No record was known when the listeners were added, so nothing was called at once. The first
  // load gives "Corvane", the second an equal record and thus no call, the third the new title.
  expect(titles).toEqual(["Corvane", "Corvane AG"]);
  expect(document.title).toBe("Corvane AG");
  expect(inject(VlLocalSettings).getLastUsedTenantProperties()).toMatchObject({
    title: "Corvane AG",
  });
});

test.each([
  { what: "an unknown company", answered: new RequestFailure(404, {}, {}, {} as never) },
  { what: "an answer that is no record", answered: "<html>Sign in to the hotel's network</html>" },
])("$what leaves the former one as it was", async ({ answered }) => {
  const tenant = inject(TenantConfigurationService);
  answer = async () => CORVANE;
  await tenant.getTenantPropertiesFromServerViaTenantKey("corvane");
  answer = async () => {
    if (answered instanceof Error) throw answered;
    return answered as never;
  };

  // With `true`, the key is "nowhere" while the record loads, and the failure has to put "corvane"
  // back. The 404 fails in the request itself; the text fails later because it has no `tenantKey`,
  // still before the record is replaced.
  await expect(
    tenant.getTenantPropertiesFromServerViaTenantKey("nowhere", true),
  ).rejects.toBeDefined();
  expect(addressed()).toEqual(["corvane", "corvane", "corvane"]);
  expect(tenant.getTenantProperties()).toMatchObject(CORVANE);
  expect(document.title).toBe("Corvane");
});

test("a late answer about the former company does not bring it back", async () => {
  const tenant = inject(TenantConfigurationService);
  let answerLate = (_: TenantProperties) => {};
  answer = () => new Promise((resolve) => (answerLate = resolve));
  // The call gets as far as `answer` before it returns, so `answerLate` is set and `answer` can be
  // replaced right after.
  const late = tenant.getTenantPropertiesFromServerViaTenantKey("corvane");
  answer = async () => BAKERY;
  await tenant.getTenantPropertiesFromServerViaTenantName("bakery");
  answerLate(CORVANE);

  // This question was number 1 and Bakery's number 2. As 1 is below the latest answered, 2, the
  // late answer is dropped and the caller gets the current record instead.
  expect(await late).toMatchObject(BAKERY);
  expect(addressed()).toEqual(["corvane", "bakery", "bakery"]);
});

test("a sign-in leaves its own company to other windows, whatever they have stored since", () => {
  const tenant = inject(TenantConfigurationService);
  // Applied by the time the call returns, since nothing on the way is awaited; the test needs no
  // waiting.
  tenant.overwriteTenantPropertiesWithCachedTenantProperties(BAKERY);
  replaceInPlace(liveData, "lastUsedTenantProperties", CORVANE);
  expect(inject(VlLocalSettings).getLastUsedTenantProperties()?.tenantKey).toBe("corvane");
  appEvents.emit("user:signin");
  expect(inject(VlLocalSettings).getLastUsedTenantProperties()?.tenantKey).toBe("bakery");
});

test.each([
  { company: "suspended", answers: async () => ({ ...CORVANE, suspendedEnabled: true }) },
  {
    company: "gone",
    answers: () =>
      Promise.reject(new RequestFailure(410, undefined, {}, { method: "GET", url: "" })),
  },
])("a company that is $company signs out first, and says why last", async ({ answers }) => {
  isSignedIn = true;
  const events: string[] = [];
  appEvents.on("close-all-modals", () => void events.push("dialogs close"));
  onSignOut(() => void events.push("signed out"));
  appEvents.on("tenant-suspended", () => void events.push("suspended"));
  answer = answers;
  const tenant = inject(TenantConfigurationService);
  await tenant.getTenantPropertiesFromServerViaTenantKey("corvane").catch(() => undefined);
  await settled();

  expect(events).toEqual(["dialogs close", "signed out", "suspended"]);
  // Read from the record, because `isTenantSuspended` would announce the suspension once more.
  expect(tenant.getTenantProperties().suspendedEnabled).toBe(true);
});

test("the review company has every module on, and leaving it brings the own one back", async () => {
  let tenant = inject(TenantConfigurationService);
  answer = async () => ({ ...CORVANE, mapEnabled: false, taskEnabled: true });
  await tenant.getTenantPropertiesFromServerViaTenantKey("corvane");
  await settled();

  tenant.overwriteWithAppReviewTenantProperties();
  // Has to come before the second start: the constructor leaves the review company when nobody is
  // signed in.
  isSignedIn = true;
  const reviewed = { tenantKey: "appreview", mapEnabled: true, title: "Corvane" };
  expect(tenant.getTenantProperties()).toMatchObject(reviewed);
  expect(addressed()).toEqual(["appreview", "appreview", "appreview"]);

  tenant = start();
  // This is Corvane's own record, with the map off, because nothing is stored while the review
  // company is active. Applying it turns it into the review company's again, since having entered
  // that outlives the start.
  const stored = inject(VlLocalSettings).getLastUsedTenantProperties();
  tenant.overwriteTenantPropertiesWithCachedTenantProperties(stored!);
  expect(tenant.getTenantProperties()).toMatchObject(reviewed);

  await inject(UserService).signOut();
  expect(tenant.getTenantProperties()).toMatchObject({ mapEnabled: false, taskEnabled: true });
  expect(tenant.isAppReviewTenantActive()).toBe(false);
  expect(addressed()).toEqual(["corvane", "corvane", "corvane"]);
});

test("a look that is tried stays while the record is loaded anew, until it is taken back", async () => {
  const tenant = inject(TenantConfigurationService);
  answer = async () => ({ ...CORVANE, primaryColor: "#111111", secondaryColor: "#222222" });
  await tenant.getTenantPropertiesFromServerViaTenantKey("corvane");
  const { style } = document.documentElement;
  const shown = () => style.getPropertyValue("--theme-primary-color");
  // A copy, because the theme adds derived colours to what is handed in, and the record must stay
  // as it is.
  tenant.tryLook({ ...tenant.getTenantProperties(), primaryColor: "#00aa00" });
  await tenant.refreshTenantProperties();
  // The reload applies the record's colours first and the tried look after them: the screen keeps
  // "#00aa00" while the record says "#111111".
  expect([shown(), tenant.getTenantProperties().primaryColor]).toEqual(["#00aa00", "#111111"]);
  tenant.tryLook();
  expect(shown()).toBe("#111111");
});
