/*
 * Saves the support contact through a fake device bridge and checks what the person is told when
 * it is saved, refused or fails. Each row runs as a build for a device.
 */
import { afterEach, expect, test, vi } from "vitest";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { BASE_CONFIG, Config } from "@/config";
import type { DeviceBridge } from "@/device/bridge";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPhoneContactsService } from "./vl-phone-contacts.service";

// The build flag and the bridge are global, so what one row sets would otherwise reach the next.
afterEach(() => {
  Config.IsBuildTargetBrowser = true;
  delete window.deviceBridge;
});

test.each([
  { outcome: "saved", says: "success" },
  { outcome: "not permitted", says: "error" },
  { outcome: "a failure", says: "unexpectedError" },
])("a contact that ends with $outcome", async ({ outcome, says }) => {
  Config.IsBuildTargetBrowser = false;
  // The cast is for the type alone: "not permitted" is returned here as well.
  const save = vi.fn(async () => {
    if (outcome === "a failure") throw new Error("full");
    return outcome as "saved";
  });
  window.deviceBridge = { contacts: { save } } as Partial<DeviceBridge> as DeviceBridge;
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({ appKey: "a", tenantKey: "t", title: "Corvane" }),
  });
  const said = { success: vi.fn(), error: vi.fn(), unexpectedError: vi.fn() };
  provide(NotificationFactory, said);

  await inject(VlPhoneContactsService).saveContact();
  // The tenant has no support address or phone, so both are undefined. The pattern wants a
  // two-digit year after an apostrophe, as in "[Corvane - 12 May '26 18:00]".
  expect(save).toHaveBeenCalledWith({
    familyName: "Corvane",
    note: expect.stringMatching(/^\[Corvane - .+ '\d\d .+\]$/),
    workEmail: undefined,
    workPhone: undefined,
    url: `https://${BASE_CONFIG.settings.webappHostname}`,
  });
  // Keeps the names of the notifications that were called; a second one beside the expected one
  // fails the test, too.
  const calls = Object.entries(said).filter(([, call]) => call.mock.calls.length > 0);
  expect(calls.map(([name]) => name)).toEqual([says]);
});
