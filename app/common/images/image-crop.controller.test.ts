/*
 * Checks that a crop dialog closed while its picture is still being decoded gives the object URL
 * back and does nothing else.
 */
import { afterEach, expect, test, vi } from "vitest";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ImageCropController } from "./image-crop.controller";

afterEach(() => vi.restoreAllMocks());

test.each([true, false])("nothing is left of a closed dialog, drawable: %s", async (isDrawable) => {
  const decoded = isDrawable ? Promise.resolve() : Promise.reject(new Error("No picture"));
  HTMLImageElement.prototype.decode = () => decoded;
  vi.spyOn(URL, "createObjectURL").mockReturnValue("blob:1");
  const revoked = vi.spyOn(URL, "revokeObjectURL").mockReturnValue();
  const error = vi.fn(async () => undefined);
  provide(NotificationFactory, { error });

  const close = vi.fn();
  const dialog = new ImageCropController({ imageFile: new File([], "me.png") }, close);
  // The constructor has already begun to show the file and waits for decode. Once that settles,
  // hasEnded is set, whether the picture could be drawn or not.
  dialog.end();
  await vi.waitFor(() => expect(revoked).toHaveBeenCalledExactlyOnceWith("blob:1"));
  // No picture is kept, no error is shown, and the dialog is not closed a second time.
  expect([dialog.picture, error.mock.calls, close.mock.calls]).toEqual([undefined, [], []]);
});
