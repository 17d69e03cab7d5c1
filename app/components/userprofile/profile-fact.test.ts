/*
 * Mounts profile-fact.vue with a single value, clicks its link and checks which method of
 * VlOpenUrlService is called, and with what.
 */
import { beforeAll, expect, test, vi } from "vitest";
import { createApp } from "vue";
import { provide } from "@/registry";
import { watchLinks } from "@/ui/links/link-taps";
import { VlOpenUrlService } from "@/ui/links/vl-open-url.service";
import ProfileFact from "./profile-fact.vue";

beforeAll(watchLinks);

test.each([
  { text: "ann@a.com", address: "mailto:ann@a.com", opens: ["sendEmailTo", { to: "ann@a.com" }] },
  { text: "+49 30", address: "tel:+49 30", opens: ["openUrl", "tel:+49 30"] },
  { text: "Hamburg", address: "https://map.com/", opens: ["openUrl", "https://map.com/"] },
  {
    text: "a.com",
    address: "https://a.com/",
    isPage: true,
    opens: ["openUrlInAppBrowser", "https://a.com/"],
  },
])("a tap on $address opens it once, in its own way", ({ opens, ...value }) => {
  // One spy for all three methods; each puts its own name first, so the recorded call tells which
  // way was taken.
  const opened = vi.fn();
  provide(VlOpenUrlService, {
    sendEmailTo: async (email) => opened("sendEmailTo", email),
    openUrl: (url) => opened("openUrl", url),
    openUrlInAppBrowser: (url) => opened("openUrlInAppBrowser", url),
  });
  const page = document.createElement("div");
  // Within the document, the click can bubble up to listeners that sit above the component.
  document.body.append(page);
  const app = createApp(ProfileFact, { label: "Contact", values: [value] });
  app.mount(page);
  page.querySelector("a")!.click();
  app.unmount();
  // Compares the whole list of calls, so opening a link twice fails as well.
  expect(opened.mock.calls).toEqual([opens]);
});
