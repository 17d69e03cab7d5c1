/*
 * Checks that toSmallPicture still answers a smaller file under its old name when the worker
 * reports an error, because the page then does the shrinking itself.
 */
import { expect, test, vi } from "vitest";
import { toSmallPicture } from "./small-picture";

vi.mock("./shrink-picture", () => ({
  // One byte is left, so the size shows that this ran.
  shrinkPicture: async (picture: Blob) => picture.slice(0, 1),
}));

test("without a connection, the code of the worker is missing, and a photo is still sound", async () => {
  vi.stubGlobal(
    "Worker",
    class {
      onerror = () => {};
      postMessage = () => queueMicrotask(() => this.onerror());
      terminate = () => {};
    },
  );
  const photo = new File(["large"], "gate.jpg", { type: "image/jpeg" });
  expect(await toSmallPicture(photo)).toMatchObject({ name: "gate.jpg", size: 1 });
});
