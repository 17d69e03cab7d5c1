/*
 * Runs chooseFiles as in the Android app, with a fake bridge for the camera and a fake action
 * sheet that notes its buttons and taps the first one. Each test thus ends up at the camera, which
 * either hands over a photo or refuses.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import { Config } from "@/config";
import { detectPlatform } from "@/device/detect-platform";
import { installFakeBridge } from "@/device/fake-bridge";
import { inject, provide } from "@/registry";
import type { ActionSheetOptions } from "@/ui/action-sheet/open-sheet";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { chooseFiles } from "./choose-files";

let offered: string[] = [];
let isCameraAllowed = true;

beforeEach(() => {
  isCameraAllowed = true;
  Config.IsBuildTargetBrowser = false;
  // The content is the word "photo" in Base64, so the test can read it back from the file as text.
  const photo = { name: "photo.jpg", dataUrl: `data:image/jpeg;base64,${btoa("photo")}` };
  const take = async () => {
    if (!isCameraAllowed) throw new Error("refused");
    return photo;
  };
  installFakeBridge("android", { camera: { isAllowed: async () => isCameraAllowed, take } });
  // Runs once the bridge is in place. afterEach calls it again after removing the bridge, so that
  // later tests don't run as on Android.
  detectPlatform();
  provide(VlActionSheetService, {
    show: async <T>({ buttons }: ActionSheetOptions<T>) => {
      // Keeps the last part of each key: "common.imageupload.asbutton.take_photo" becomes
      // "take_photo".
      offered = buttons.map(({ text }) => text.split(".").at(-1)!);
      return buttons[0]!.onTap!();
    },
  });
});
afterEach(() => {
  Config.IsBuildTargetBrowser = true;
  delete window.deviceBridge;
  detectPlatform();
});

test("Android phones offer their camera beside their files", async () => {
  const [photo] = await chooseFiles({ multipleUpload: true });
  expect([photo!.name, photo!.type, await photo!.text()]).toEqual([
    "photo.jpg",
    "image/jpeg",
    "photo",
  ]);
  expect(offered).toEqual(["take_photo", "image_library", "video_library", "pick_a_document"]);
  await chooseFiles({ onlyImages: true });
  expect(offered).toEqual(["take_photo", "image_library"]);
});

test("whoever has refused the camera hears how to allow it", async () => {
  isCameraAllowed = false;
  // A refusal gives an empty list and exactly one popup, not a rejected promise.
  expect(await chooseFiles({})).toEqual([]);
  expect(inject(VlPopupService).popups.map(({ content }) => content.title)).toEqual([
    "common.notification.title.no_camera_permission",
  ]);
});
