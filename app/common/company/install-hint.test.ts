/*
 * Mounts the install hint once for each kind of browser and compares the labels of its buttons, in
 * order, with the expected ones. The install offer is shared state, so it is put back after each
 * case.
 */
import { Quasar } from "quasar";
import { afterEach, expect, test, vi } from "vitest";
import { createApp } from "vue";
import { Config } from "@/config";
import { installOffer } from "@/device/install-offer";
import InstallHint from "./install-hint.vue";

afterEach(() => {
  installOffer.isThere = false;
});

const [INSTALL, OPEN] = ["sidemenu.label.install_app", "sidemenu.label.open_app"];

test.each([
  { browser: { isBrowserIOS: true }, offers: [INSTALL, OPEN] },
  { browser: { isBrowserAndroid: true }, offers: [OPEN] },
  { browser: { isBrowserAndroid: true }, isMissing: true, offers: [INSTALL] },
  { browser: {}, isMissing: true, offers: [] },
])("the browser $browser offers $offers", ({ browser, isMissing = false, offers }) => {
  // Until `mockReturnValue` runs, the spied getter still passes on the present flags, so a case
  // names only those it changes.
  vi.spyOn(Config, "OS", "get").mockReturnValue({ ...Config.OS, ...browser });
  installOffer.isThere = isMissing;
  const page = document.createElement("div");
  const app = createApp(InstallHint).use(Quasar);
  app.mount(page);
  const buttons = [...page.querySelectorAll("button")].map((button) => button.textContent);
  app.unmount();
  expect(buttons).toEqual(offers);
});
