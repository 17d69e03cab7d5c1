/*
 * Runs the share service against a fake phone bridge or as in a browser, and checks what reached
 * the phone, the browser or the mail call. The registry gets an action sheet that notes the
 * offered channels and taps the last button at once, so a choice needs no further step. Tests that
 * do not call `usePhone` run in browser mode, which holds because the clean-up after a test
 * restores it.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { HttpClient } from "@/base/requests/http-client";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { BASE_CONFIG, Config } from "@/config";
import { type FakePhone, installFakeBridge } from "@/device/fake-bridge";
import { inject, provide } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { VlOpenUrlService } from "@/ui/links/vl-open-url.service";
import { VlSocialShareService } from "./vl-social-share.service";

const LINK = "https://a.com/app";
const sendEmailTo = vi.fn();
/** The channels of the menu that opened; the person takes the last. */
let offered: string[];
let phone: FakePhone;

beforeEach(() => {
  offered = [];
  provide(VlOpenUrlService, { sendEmailTo });
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({ appKey: "a", tenantKey: "t", appInfosUrl: LINK }),
  });
  provide(VlActionSheetService, {
    show: async ({ buttons }) => {
      offered = buttons.map(({ text }) => text.split(".").at(-1)!);
      // An empty menu has no last button, so this answers undefined, as if nothing had been
      // chosen.
      return buttons.at(-1)?.onTap?.();
    },
  });
});
afterEach(() => {
  Config.IsBuildTargetBrowser = true;
  delete window.deviceBridge;
  Reflect.deleteProperty(navigator, "share");
});

function usePhone(...refused: string[]): void {
  Config.IsBuildTargetBrowser = false;
  phone = installFakeBridge("android");
  const { sharing, email } = window.deviceBridge!;
  // Apps are refused by the name the service asks the phone for, while e-mail has a question of
  // its own.
  sharing.canShareWith = async (app) => !refused.includes(app);
  email.canSend = async () => !refused.includes("email");
}

const email = { subject: "S", body: "B" };

test.each([
  { texts: { email, whatsapp: "W", sms: "T" }, menu: ["email", "whatsapp", "text_message"] },
  { texts: { email }, refused: ["email"], menu: [] },
  { texts: { email, twitter: "T" }, refused: ["email"], menu: ["twitter"] },
  { texts: { facebook: true as const }, menu: ["facebook"] },
])("on a phone without $refused, $texts are offered as $menu", async (given) => {
  usePhone(...(given.refused ?? []));
  await inject(VlSocialShareService).openShareSocial(given.texts);
  // Sorted on both sides, because the order of the menu depends on which check answers first.
  expect(offered.toSorted()).toEqual(given.menu.toSorted());
});

test("a channel gets its own text and the link", async () => {
  usePhone("email");
  // E-mail is refused, so WhatsApp is the last button and gets tapped.
  await inject(VlSocialShareService).openShareSocial({ email, whatsapp: "W" });
  expect(phone.told).toEqual([`share with whatsapp W ${LINK}`]);
});

test("browsers share by their own list of apps, or by e-mail where they have none", async () => {
  const share = inject(VlSocialShareService);
  await share.share({ text: "a b & c", subject: "S" });
  expect(sendEmailTo).toHaveBeenCalledWith({ subject: "S", plainBody: "a b & c" });

  navigator.share = vi.fn(async () => {
    // Browsers reject with this when somebody closes the share list. The service must swallow it,
    // or the awaited call below would throw.
    throw new DOMException("", "AbortError");
  });
  await share.openShareSocial({ email, sms: "T" });
  expect(navigator.share).toHaveBeenCalledWith({ text: "B", title: "S" });
  // The one call is from the first half of this test: a closed list must not lead on to an e-mail.
  expect(sendEmailTo).toHaveBeenCalledTimes(1);
});

test("a picture whose type nobody knows is shared as one", async () => {
  usePhone();
  provide(HttpClient, { get: async <T>() => new Blob(["x"], { type: "null" }) as T });
  await inject(VlSocialShareService).shareImage("https://a.com/1");
  expect(phone.told).toEqual([`share  ${BASE_CONFIG.settings.appName}_Shared_Image.png`]);
});
