/*
 * Runs chooseAttachments with stubs for the upload dialog and the crop dialog, and tells by the
 * content of the first file whether it went through the crop.
 */
import { expect, test } from "vitest";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { provide } from "@/registry";
import { chooseAttachments } from "./choose-attachments";

const file = (name: string, type: string) => new File(["all of it"], name, { type });
const photo = file("photo.jpg", "image/jpeg");

test.each([
  { name: "a single photo", chosen: [photo], text: "a part" },
  { name: "several photos", chosen: [photo, photo], text: "all of it" },
  { name: "what moves", chosen: [file("cat.gif", "image/gif")], text: "all of it" },
])("on computers, people choose the part that shows: $name", async ({ chosen, text }) => {
  // Chosen files contain "all of it" and the crop answers "a part", both under the name photo.jpg,
  // so only the text can tell them apart.
  provide(VlModalService, {
    showBrowserUploadDialog: async () => chosen,
    showImageCrop: async () => new File(["a part"], "photo.jpg", { type: "image/jpeg" }),
  });
  const files = await chooseAttachments();
  expect(files.map(({ name }) => name)).toEqual(chosen.map(({ name }) => name));
  expect(await files[0]!.text()).toBe(text);
});
