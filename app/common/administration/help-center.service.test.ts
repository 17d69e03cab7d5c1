/*
 * Drives HelpCenterService with a fake widget, a fake script loader and a reactive list in place
 * of open dialogs. The fake widget flips one flag, isShown, so most checks read a state instead of
 * counting calls. A screen is played by an effect scope, and stopping the scope means leaving the
 * screen. The service's watchers run after the change that wakes them, so nextTick stands between
 * a change and its check.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { effectScope, nextTick, reactive } from "vue";
import { LazyJsInitializer } from "@/base/scripts/lazy-js-initializer";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { BASE_CONFIG, Config } from "@/config";
import { inject, provide } from "@/registry";
import { ModalEngineService } from "@/ui/modal/modal-engine.service";
import { HelpCenterService } from "./help-center.service";

/**
 * It must be reactive: the service's watcher reads the length through isModalDialogOpen, and a
 * plain array would not wake it.
 */
const dialogs = reactive<string[]>([]);
const widget = { show: vi.fn(), hide: vi.fn(), update: vi.fn() };
/**
 * The service looks for window.helpCentre once this promise has resolved, so the widget has to be
 * there by then.
 */
const load = vi.fn(async () => {
  window.helpCentre = widget;
});
const { settings } = BASE_CONFIG;
let isShown: boolean;

beforeEach(() => {
  dialogs.length = 0;
  isShown = false;
  vi.clearAllMocks();
  widget.show.mockImplementation(() => (isShown = true));
  widget.hide.mockImplementation(() => (isShown = false));
  provide(LazyJsInitializer, { loadJavaScript: load });
  provide(ModalEngineService, { isModalDialogOpen: () => dialogs.length > 0 });
  // The settings are one shared object, so what a test empties stays empty until it is written
  // again here.
  Object.assign(settings, { helpCentreScriptUrl: "https://help.example/w.js", helpCentreKey: "k" });
});
afterEach(() => {
  Config.OS.isMobile = false;
});

async function openScreen() {
  const screen = effectScope();
  // The service registers its clean-up before its first await, while the scope is still the active
  // one.
  await screen.run(() => inject(HelpCenterService).accompanyScreen());
  return screen;
}

test("it is there until something lies over the page, and goes with the screen", async () => {
  const screen = await openScreen();
  expect(load).toHaveBeenCalledWith("help-centre-widget", "https://help.example/w.js?key=k");
  expect(isShown).toBe(true);
  // Two dialogs show that closing one is not enough: the widget comes back when the length goes
  // from 1 to 0.
  dialogs.push("one", "two");
  await nextTick();
  expect(isShown).toBe(false);
  dialogs.pop();
  await nextTick();
  expect(isShown).toBe(false);
  dialogs.pop();
  await nextTick();
  expect(isShown).toBe(true);

  inject(HelpCenterService).hideHelpCenter("import");
  await nextTick();
  expect(isShown).toBe(false);
  inject(HelpCenterService).showHelpCenter("import");
  await nextTick();
  expect(isShown).toBe(true);

  inject(TenantConfigurationService).theme.updateColorTenantProperties({
    primaryColor: "#42B968",
    secondaryColor: "#111111",
  });
  await nextTick();
  expect(widget.update).toHaveBeenLastCalledWith(expect.objectContaining({ color: "#42B968" }));
  // Stopping the scope hides the widget at once, so no tick is awaited here.
  screen.stop();
  expect(isShown).toBe(false);
  dialogs.push("in the user's area");
  dialogs.pop();
  await nextTick();
  expect(isShown).toBe(false);
});

test("a screen that has gone before its script came shows nothing", async () => {
  const screen = effectScope();
  const loaded = screen.run(() => inject(HelpCenterService).accompanyScreen());
  // The script is still loading at this point, so the service finds the screen ended when it goes
  // on.
  screen.stop();
  await loaded;
  expect(widget.show).not.toHaveBeenCalled();
});

test.each([
  ["without an address", () => (settings.helpCentreScriptUrl = "")],
  ["without a key", () => (settings.helpCentreKey = "")],
  ["on phones", () => (Config.OS.isMobile = true)],
])("%s nothing loads", async (_, change) => {
  change();
  await openScreen();
  expect(load).not.toHaveBeenCalled();
});
