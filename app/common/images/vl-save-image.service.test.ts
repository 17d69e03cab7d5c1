/*
 * Runs saveImage with a fake phone bridge, a fake download and fake notifications, and checks two
 * things for each case: which message appears and what reaches the phone's photos.
 */
import { afterEach, expect, test, vi } from "vitest";
import { HttpClient } from "@/base/requests/http-client";
import { Config } from "@/config";
import { installFakeBridge } from "@/device/fake-bridge";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlSaveImageService } from "./vl-save-image.service";

// Both are shared by the whole window, so they are put back for whatever runs next.
afterEach(() => {
  Config.IsBuildTargetBrowser = true;
  delete window.deviceBridge;
});

test.each([
  { isBrowser: true, outcome: "saved", says: [] },
  { isBrowser: false, outcome: "saved", says: ["success"] },
  { isBrowser: false, outcome: "not permitted", says: ["error"] },
] as const)("a picture that is $outcome, browser: $isBrowser", async (given) => {
  Config.IsBuildTargetBrowser = given.isBrowser;
  const save = vi.fn(async (_dataUrl: string) => given.outcome);
  installFakeBridge("android", { photos: { save } });
  provide(HttpClient, { get: async <T>() => new Blob(["x"], { type: "image/png" }) as T });
  const said = { success: vi.fn(), error: vi.fn() };
  provide(NotificationFactory, said);

  await inject(VlSaveImageService).saveImage("https://a.com/1");
  // Keeps only the notifications that were really called, so an empty list means that the person
  // was told nothing.
  const calls = Object.entries(said).filter(([, call]) => call.mock.calls.length > 0);
  expect(calls.map(([name]) => name)).toEqual(given.says);
  // eA== is the base64 form of the content "x". In a browser the bridge must not be called at all.
  expect(save.mock.calls).toEqual(given.isBrowser ? [] : [["data:image/png;base64,eA=="]]);
});
