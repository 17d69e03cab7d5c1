/*
 * Checks how a company's record becomes the colours on the page, in light and dark mode. Tests
 * hand a record to a theme, switch a simulated system between the modes, and read the result from
 * the root element's inline styles, the body's classes, the browser's theme-color tag or the
 * record itself, into which the theme writes its merged backgrounds. Timers are faked, so delayed
 * effects appear only when a test advances the clock. Config flags are global and are set back by
 * the tests that change them.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { getContrast } from "@/base/colors/color.service";
import { appEvents } from "@/base/events/app-events";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { SplashScreenService } from "@/base/start/splash-screen.service";
import { VlLocalSettings } from "@/base/storage/vl-local-settings";
import { Config } from "@/config";
import { statusBar } from "@/device/status-bar";
import { inject, provide } from "@/registry";
import { TenantConfigurationService } from "./tenant-configuration.service";
import { TenantDataService } from "./tenant-data.service";
import type { TenantProperties } from "./tenant-properties";
import { TenantTheme } from "./tenant-theme";

/**
 * Tests pass copies of this, because applying a record writes derived colours into it and would
 * carry them over to the next test.
 */
const CORVANE: TenantProperties = {
  appKey: "corvane",
  tenantKey: "corvane",
  primaryColor: "#3366CC",
  secondaryColor: "#c2541d",
};

let system: EventTarget & { matches: boolean };
const frame = document.createElement("meta");

// Each test gets a new system object, so themes left from earlier tests still listen to an old one
// and don't react. The stub returns this object whatever query is asked. Appending the same tag
// again only moves it, so there is one at a time.
beforeEach(() => {
  vi.useFakeTimers();
  system = Object.assign(new EventTarget(), { matches: false });
  vi.stubGlobal("matchMedia", () => system);
  frame.name = "theme-color";
  document.head.append(frame);
});
afterEach(() => {
  vi.unstubAllGlobals();
});

/**
 * The value has to change before the event goes out: a plain Event carries no matches, so
 * listeners can learn the mode only from the object. Dispatching is synchronous, and expectations
 * can follow directly.
 */
function setSystemDark(isDark: boolean): void {
  system.matches = isDark;
  system.dispatchEvent(new Event("change"));
}

/**
 * Gives an empty string for a property that is not set.
 */
const styleOf = (name: string) => document.documentElement.style.getPropertyValue(name);

test("the palette of a company in light and dark mode", () => {
  const theme = new TenantTheme();
  theme.apply({ ...CORVANE });
  expect(styleOf("--theme-primary-color")).toBe("#3366CC");
  expect(styleOf("--vlWarningColor")).toBe("#EE441B");

  // No second apply: the theme has to recolour the page itself when the system changes.
  setSystemDark(true);
  expect(styleOf("--theme-primary-color")).toBe("#7997d2");
  expect(document.body.classList.contains("dark-mode")).toBe(true);
  expect(document.body.classList.contains("body--dark")).toBe(true);
});

test("light colours lie behind one's own messages by day, and stand in for the others by night", () => {
  const theme = new TenantTheme();
  theme.apply({ ...CORVANE, primaryColorLight: "#ffd0ec", secondaryColorLight: "#e0ffd0" });
  const main = () => [styleOf("--theme-primary-color"), styleOf("--theme-secondary-color")];
  expect(main()).toEqual(["#3366CC", "#c2541d"]);
  expect(styleOf("--theme-primary-color-light")).toBe("#ffd0ec");
  setSystemDark(true);
  // The light colours are taken as they are; without them the primary one would be derived, as
  // #7997d2 is from #3366CC.
  expect(main()).toEqual(["#ffd0ec", "#e0ffd0"]);
  expect(styleOf("--theme-primary-color-light")).toBe("");
});

test("the scheme of backgrounds is calmed once in dark mode, and comes back as it was", () => {
  const theme = new TenantTheme();
  const record = { ...CORVANE };
  theme.apply(record);
  const shown = () => (record as TenantProperties).backgroundColorSchemeMerge?.slice(0, 2);
  expect(shown()).toEqual(["#00B1E8", "#8D00E8"]);

  setSystemDark(true);
  expect(shown()).toEqual(["#3991ac", "#803aae"]);
  // Applying the record again must start from the scheme's own colours. Starting from the calmed
  // #3991ac would make it greyer with each call.
  theme.apply(record);
  expect(shown()).toEqual(["#3991ac", "#803aae"]);
  // The style sheets get the scheme as it is.
  expect(styleOf("--vlbackgroundSchemeColor1")).toBe("#00B1E8");

  setSystemDark(false);
  expect(shown()).toEqual(["#00B1E8", "#8D00E8"]);
});

test("a company's own backgrounds fill the scheme from the front, and gaps stay the scheme's", () => {
  const record: TenantProperties = { ...CORVANE, colorScheme: "1" };
  // The null at the second place gives way to scheme 1's #804207, and the fourth place, beyond the
  // end of this list, gets its #2f3031.
  record.backgroundColorScheme = ["#111111", null as never, "#333333"];
  new TenantTheme().apply(record);
  expect(record.backgroundColorSchemeMerge?.slice(0, 4)).toEqual([
    "#111111",
    "#804207",
    "#333333",
    "#2f3031",
  ]);
});

// The user's choice comes first, then the company's, then the system. An own choice of
// personal_automatic goes straight to the system, so a company's LIGHT doesn't count there, while
// with no own choice it does.
test.each([
  { own: "DARK", company: "LIGHT", system: false, isDark: true },
  { own: "LIGHT", company: "DARK", system: true, isDark: false },
  { own: "personal_automatic", company: "LIGHT", system: true, isDark: true },
  { own: undefined, company: "LIGHT", system: true, isDark: false },
  { own: undefined, company: undefined, system: true, isDark: true },
] as const)("own choice $own, company $company, dark system $system", (choice) => {
  inject(VlLocalSettings).setAppTheme(choice.own);
  // The event goes out before the theme exists, so the theme must read the current mode by itself.
  setSystemDark(choice.system);
  const theme = new TenantTheme();
  theme.apply({ ...CORVANE, themeDesktop: choice.company });
  expect(theme.isDarkModeEnabled()).toBe(choice.isDark);
});

test("phones have an appearance of their own", () => {
  Config.isMobileOrTablet = true;
  const theme = new TenantTheme();
  theme.apply({ ...CORVANE, themeDesktop: "LIGHT", themeMobile: "DARK" });
  // Set back before the expectation, so a failure can't leave the flag on for later tests. The
  // answer must therefore have been settled while the flag was on.
  Config.isMobileOrTablet = false;
  expect(theme.isDarkModeEnabled()).toBe(true);
});

test("the frame of the browser follows what lies over the page", () => {
  const theme = new TenantTheme();
  theme.apply({ ...CORVANE, topBarBackgroundColor: "#224488" });
  expect(frame.content).toBe("#224488");

  theme.pushThemeColorPrimaryColor();
  theme.pushThemeColorToStack("#0f8102");
  theme.pushThemeColorPrimaryColor();
  expect(frame.content).toBe("#b6c8ed");
  // An entry pushed as the primary colour is worked out anew for the mode: the same entry gives
  // #b6c8ed by day and #3366CC by night.
  setSystemDark(true);
  expect(frame.content).toBe("#3366CC");
  setSystemDark(false);

  theme.removeThemeColorFromStack();
  expect(frame.content).toBe("#0f8102");
  // The dialog that was covered has its own colour again.
  expect(theme.headerStyles["--vlModalCustomColorPrimary"]).toBe("#0f8102");
  theme.pushThemeColorToStack("#b6c8ed");
  expect(theme.headerStyles["--vlModalCustomColorScrollbar"]).toBe("#376ace");
  theme.removeThemeColorFromStack();
  theme.removeThemeColorFromStack();
  expect(frame.content).toBe("#224488");
});

test("the status bar of a phone takes only the last of colours that follow each other quickly", async () => {
  const setLightContent = vi.spyOn(statusBar, "setLightContent");
  const setBackgroundColor = vi.spyOn(statusBar, "setBackgroundColor");
  const whenColored = vi.fn();
  provide(SplashScreenService, { androidStatusBarBackgroundColorSet: whenColored });
  Config.IsBuildTargetBrowser = false;
  Config.OS.isAndroid = true;
  const theme = new TenantTheme();
  theme.pushThemeColorToStack("white");
  // At 90 ms the first colour must still be waiting, and 100 ms after the second push that one
  // must have been set. The delay thus has to be over 90 and at most 100 ms.
  await vi.advanceTimersByTimeAsync(90);
  theme.pushThemeColorToStack("#224488");
  await vi.advanceTimersByTimeAsync(100);
  Config.IsBuildTargetBrowser = true;
  Config.OS.isAndroid = false;

  expect(setBackgroundColor.mock.calls).toEqual([["#224488"]]);
  // True asks for light signs, which the dark #224488 needs.
  expect(setLightContent.mock.calls).toEqual([[true]]);
  expect(whenColored).toHaveBeenCalledOnce();
});

// A light grey ends as #fdfdfd with a border. With topBarThemeColorEnabled the company's #224488
// is passed over for the same #fdfdfd, and the older topBarColor still counts when it is the only
// one given.
test.each([
  { topBarBackgroundColor: "#f2f2f2", bar: "#fdfdfd", hasBorder: true },
  {
    topBarBackgroundColor: "#224488",
    topBarThemeColorEnabled: true,
    bar: "#fdfdfd",
    hasBorder: true,
  },
  { topBarColor: "#224488", bar: "#224488", hasBorder: false },
])("the top bar of %o", ({ bar, hasBorder, ...properties }) => {
  new TenantTheme().apply({ ...CORVANE, ...properties });
  expect(styleOf("--vlTopBarBackgroundColor")).toBe(bar);
  expect(frame.content).toBe(bar);
  expect(document.body.classList.contains("top-bar-theme-border")).toBe(hasBorder);
});

// Runs 2 modes × 7 grounds × 8 button colours, 112 records in all. The limit lies just below 4.5,
// the contrast that WCAG AA asks for normal text, so 4.5 itself passes.
test("whatever a company chooses, its bar and its notes can be read, by day and by night", () => {
  const theme = new TenantTheme();
  const readsOn = (text: string, ground: string) => getContrast(styleOf(text), styleOf(ground));
  const choices = ["#000000", "#2400d3", "#808080", "#00d32d", "#ee441b", "#ffba08", "#ffffff"];
  for (const isDark of [false, true]) {
    setSystemDark(isDark);
    // Notes carry the page's own text colours, so the theme has to move the notice colour instead:
    // #1a1d20 could not be read on a black that was taken over as it is.
    const [text, muted] = isDark ? ["#e9ecee", "#a3acb3"] : ["#1a1d20", "#5a6268"];
    for (const ground of choices) {
      for (const own of [undefined, ...choices]) {
        theme.apply({
          ...CORVANE,
          topBarBackgroundColor: ground,
          topBarButtonPrimaryColor: own,
          topBarButtonSecondaryColor: own,
          noticeColor: ground,
        });
        const chosen = `${own} on ${ground}, dark: ${isDark}`;
        expect(readsOn("--vlTopBarTextColor", "--vlTopBarBackgroundColor"), chosen).toBeGreaterThan(
          4.49,
        );
        expect(
          readsOn("--vlTopBarButtonSecondaryColor", "--vlTopBarBackgroundColor"),
          chosen,
        ).toBeGreaterThan(4.49);
        for (const one of [text!, muted!]) {
          expect(getContrast(one, styleOf("--vlNoticeColor")), chosen).toBeGreaterThan(4.49);
        }
      }
    }
  }
});

test("a record that is being edited fails without a main colour and changes nothing", () => {
  const theme = new TenantTheme();
  theme.apply({ ...CORVANE });
  expect(() => theme.updateColorTenantProperties({ ...CORVANE, primaryColor: "" })).toThrow();
  // The old colour is still there, so the check for a main colour must come before the first style
  // is written.
  expect(styleOf("--theme-primary-color")).toBe("#3366CC");
});

test("the same record tells listeners once, also when dark mode has changed its colours", async () => {
  setSystemDark(true);
  provide(VlLanguageService, { deactivateAdditionalFallbackLanguage: async () => undefined });
  provide(TenantDataService, {
    // Answers a new object each time, so sameness must be judged by content. The merged
    // backgrounds have to be left out of that comparison, since only the record already applied
    // has them.
    getTenantPropertiesFromServerViaTenantKey: async () => ({ ...CORVANE }),
  });
  const tenant = inject(TenantConfigurationService);
  const heard: (string | undefined)[] = [];
  tenant.getAndNotifyTenantProperties(({ backgroundColorSchemeMerge }) =>
    heard.push(backgroundColorSchemeMerge?.[0]),
  );
  await tenant.getTenantPropertiesFromServerViaTenantKey("corvane");
  await tenant.refreshTenantProperties();
  setSystemDark(false);
  await tenant.refreshTenantProperties();
  // One entry for three answers. It is the calmed colour, so the theme had coloured the record
  // before the listener was told.
  expect(heard).toEqual(["#3991ac"]);
});

test("those with colours of their own hear of a change of the system", () => {
  // No record is applied here; the message must go out without one.
  new TenantTheme();
  const heard = vi.fn();
  appEvents.on("tenant:dark-mode-changed", heard);
  setSystemDark(true);
  vi.runAllTimers();
  expect(heard).toHaveBeenCalled();
});
