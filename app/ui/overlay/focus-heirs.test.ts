/*
 * Checks on live elements that the focus returns to a button enabled again, and passes to a
 * neighbour when its holder is removed. Importing the stack also installs the `focusin` listener
 * that calls `keepPlace`, without which nothing would be remembered.
 */
import { expect, test, vi } from "vitest";
import { overlayStack } from "./overlay-stack";

const find = (id: string) => document.getElementById(id)!;

test("a button that could not be pressed for a while gets the focus back, if nothing else has it", async () => {
  document.body.innerHTML = `<main><button id="upload"></button><button id="other"></button></main>`;
  const upload = find("upload") as HTMLButtonElement;
  const work = async () => {
    upload.focus();
    upload.disabled = true;
    upload.blur();
    await new Promise((resolve) => setTimeout(resolve));
  };
  await work();
  upload.disabled = false;
  await vi.waitFor(() => expect(document.activeElement).toBe(upload));

  await work();
  find("other").focus();
  upload.disabled = false;
  // Focus is handed on in a timeout after the mutation, so a wrong return to `upload` needs this
  // time to show.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(document.activeElement?.id).toBe("other");
});

test("in a dialog, what is pressed after other stops still has an heir when it goes", async () => {
  document.body.innerHTML = `<div role="dialog">
    <button id="begin"></button><button id="choose"></button>
    <p><button id="save"></button></p>
  </div>`;
  const close = overlayStack.add({ dismiss: () => undefined });
  // Coming back to `begin` moves it behind `save` in the remembered order. Were `save` the latest,
  // it would still be connected and nothing would get the focus.
  for (const id of ["begin", "save", "begin"]) find(id).focus();
  find("begin").remove();
  await vi.waitFor(() => expect(document.activeElement?.id).toBe("choose"));
  close();
});
