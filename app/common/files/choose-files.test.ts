import { afterEach, beforeEach, expect, test } from "vitest";
import { Config } from "@/config";
import { detectPlatform } from "@/device/detect-platform";
import { installFakeBridge } from "@/device/fake-bridge";
import { provide } from "@/registry";
import type { ActionSheetOptions } from "@/ui/action-sheet/open-sheet";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { chooseFiles } from "./choose-files";

let offered: string[] = [];

beforeEach(() => {
  Config.IsBuildTargetBrowser = false;
  const photo = { name: "photo.jpg", dataUrl: `data:image/jpeg;base64,${btoa("photo")}` };
  installFakeBridge("android", { camera: { take: async () => photo } });
  detectPlatform();
  provide(VlActionSheetService, {
    show: async <T>({ buttons }: ActionSheetOptions<T>) => {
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
