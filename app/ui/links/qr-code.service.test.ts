/*
 * Runs the scan from the fake phone's scanner to the router, the popups and the log. Each case
 * sets what the scanner answers or throws, and expects either a route or the title of one popup,
 * or neither when the person leaves without a code. The router and the logger are replaced by
 * spies; the popups are read from the real service.
 */
import { afterEach, expect, test, vi } from "vitest";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { appRouter } from "@/base/router/app-router";
import { installFakeBridge } from "@/device/fake-bridge";
import { inject } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { getWebBaseUrl } from "./app-links";
import { QrCodeService } from "./qr-code.service";

afterEach(() => {
  delete window.deviceBridge;
});

const route = "/external/register?code=ABC123&tenantKey=other";
const invitation = getWebBaseUrl() + route;

test.each([
  { code: invitation, opens: route },
  { code: undefined },
  { code: `https://elsewhere.example/#${route}`, says: "common.popup.title.not_valid" },
  { code: new Error("broken"), says: "common.notification.title.unexpected_error" },
  {
    code: new Error("refused"),
    isRefused: true,
    says: "common.notification.title.no_camera_permission",
  },
])("a scanned code: $code", async ({ code, opens, says, isRefused }) => {
  const push = vi.spyOn(appRouter, "push").mockResolvedValue(undefined);
  const log = vi.spyOn(vlRemoteLogger, "error").mockImplementation(() => {});
  const scanQrCode = () => (code instanceof Error ? Promise.reject(code) : Promise.resolve(code));
  const camera = { isAllowed: async () => !isRefused, take: async () => undefined };
  installFakeBridge("ios", { scanner: { scanQrCode }, camera });

  // Only a code that opened a place is answered; the other cases give undefined.
  expect(await inject(QrCodeService).scanQrCodeInPublicArea()).toBe(opens && code);
  expect(push.mock.calls).toEqual(opens ? [[opens]] : []);
  expect(inject(VlPopupService).popups.map(({ content }) => content.title)).toEqual(
    says ? [says] : [],
  );
  // A refused camera is told to the person but not logged, unlike a scanner that broke.
  expect(log).toHaveBeenCalledTimes(code instanceof Error && !isRefused ? 1 : 0);
});
