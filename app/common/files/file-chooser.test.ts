/*
 * Checks which files acceptable lets through and what it tells people about the others, then that
 * openFileChooser cleans up after itself.
 */
import { expect, test, vi } from "vitest";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { acceptable, type FileWish, openFileChooser } from "./file-chooser";

const MEGABYTE = 1024 * 1024;
/**
 * The size of a File can't be set, so a property of its own covers it. That way 30 megabytes
 * needn't be allocated.
 */
const file = (name: string, type: string, size = 1) =>
  Object.defineProperty(new File([], name, { type }), "size", { value: size });

const photo = file("photo", "image/jpeg");
const text = file("text", "text/plain");
const huge = file("huge", "image/png", 30 * MEGABYTE);

// In the first row the text is dropped silently, as only the first file is wanted. In the fourth,
// two files fail for different reasons, yet there is one message. Without onlyImages, neither type
// nor size is checked.
test.each<{ files: File[]; wish: FileWish; taken: string[]; title?: RegExp }>([
  { files: [photo, text], wish: { onlyImages: true }, taken: ["photo"] },
  { files: [text], wish: { onlyImages: true }, taken: [], title: /invalid_image_format/ },
  { files: [huge], wish: { onlyImages: true }, taken: [], title: /file_too_large/ },
  {
    files: [huge, photo, text],
    wish: { onlyImages: true, multipleUpload: true },
    taken: ["photo"],
    title: /invalid_image_format/,
  },
  { files: [text, huge], wish: { multipleUpload: true }, taken: ["text", "huge"] },
])(
  "of $files.length files, $wish takes $taken and says $title",
  ({ files, wish, taken, title }) => {
    const error = vi.fn(async (_body: unknown, _title: unknown) => undefined);
    provide(NotificationFactory, { error });
    expect(acceptable(files, wish).map(({ name }) => name)).toEqual(taken);
    expect(error.mock.calls.map(([, said]) => said)).toEqual(
      title ? [expect.stringMatching(title)] : [],
    );
  },
);

test("what the browser's chooser belongs to stands in the page until it closes", async () => {
  const choice = openFileChooser({ onlyImages: true });
  const input = document.querySelector("body > input[type=file]")!;
  // Stands for a person who closes the chooser. The input is removed once the promise settles, so
  // choice is awaited before looking.
  input.dispatchEvent(new Event("cancel"));
  expect(await choice).toEqual([]);
  expect(input.isConnected).toBe(false);
});
