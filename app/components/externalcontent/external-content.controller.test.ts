/*
 * Checks when a link's page is opened outside without being asked: on a phone, if it can't be
 * shown within the app, and then with one step back in the history. In a browser, or for a page
 * that can be shown, neither happens. The link is missing from the cache at first, so the
 * controller also has to wait for the refresh.
 */
import { afterEach, expect, test, vi } from "vitest";
import { LinkCacheService } from "@/common/links/link-cache.service";
import type { LinkRecord } from "@/common/links/link-record";
import { Config } from "@/config";
import { provide } from "@/registry";
import { VlOpenUrlService } from "@/ui/links/vl-open-url.service";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { ExternalContentController } from "./external-content.controller";

const { IsBuildTargetBrowser } = Config;
// Config is one object shared by the tests, so what a case changes has to be put back.
afterEach(() => {
  Object.assign(Config, { IsBuildTargetBrowser });
  Config.OS.isIOS = false;
});

test.each([
  { address: "https://www.facebook.com/corvane", isPhone: true, isPassedOn: true },
  { address: "https://www.facebook.com/corvane", isPhone: false, isPassedOn: false },
  { address: "https://corvane.example/", isPhone: true, isPassedOn: false },
])("$address on a phone: $isPhone, opens outside: $isPassedOn", async (given) => {
  Object.assign(Config, { IsBuildTargetBrowser: !given.isPhone });
  Config.OS.isIOS = true;
  const openUrlInAppBrowser = vi.fn();
  const goBackInHistory = vi.fn(() => true);
  let link: LinkRecord | undefined;
  provide(VlOpenUrlService, { openUrlInAppBrowser });
  provide(NavigationService, { navigateToExternalContentInternal: vi.fn(), goBackInHistory });
  provide(LinkCacheService, {
    getCachedLink: () => link,
    addressOf: () => given.address,
    // Assigns the link as it answers, so getCachedLink finds it from then on.
    refreshLinks: async () => [(link = { id: "k1" } as LinkRecord)],
  });

  const page = new ExternalContentController("k1");
  page.isVisited = true;
  page.entered();
  // The method entered returns no promise to wait for. A timer fires after the pending promise
  // callbacks, so passOn is through by then.
  await new Promise((resolve) => setTimeout(resolve));
  expect(openUrlInAppBrowser.mock.calls).toEqual(given.isPassedOn ? [[given.address]] : []);
  expect(goBackInHistory).toHaveBeenCalledTimes(given.isPassedOn ? 1 : 0);
});
