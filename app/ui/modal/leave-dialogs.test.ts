/*
 * Opens real dialogs in the engine and leaves them twice, first refusing and then agreeing.
 * `isSure` plays the person's answer, which the faked `cancel` reads each time it is called.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { inject } from "@/registry";
import { leaveDialogs } from "./leave-dialogs";
import { ModalEngineService } from "./modal-engine.service";

const View = { render: () => null };
const open = async () => {
  const engine = inject(ModalEngineService);
  const count = engine.dialogs.length;
  void engine.showFromBottom(async () => ({ default: View }), {});
  // The view loads asynchronously, so the dialog joins the list only later. Waiting for one more
  // than before also works with dialogs already open.
  await vi.waitFor(() => expect(engine.dialogs).toHaveLength(count + 1));
  const dialog = engine.dialogs.at(-1)!;
  dialog.shown(document.body);
  return dialog;
};

let isSure: boolean;
beforeEach(() => (isSure = false));

test("whoever goes elsewhere is asked once for each dialog with changes, and loses none", async () => {
  const read = await open();
  const written = await open();
  // Like a real controller, it resolves either way and closes only on consent.
  const cancel = vi.fn(async () => void (isSure && written.closeModal()));
  written.controller = { hasUnsavedChanges: () => true, cancel };
  const { dialogs } = inject(ModalEngineService);
  expect(await leaveDialogs()).toBe(false);
  // After a refusal the dialog without changes stays open as well.
  expect([dialogs.includes(read), dialogs.includes(written)]).toEqual([true, true]);
  isSure = true;
  expect(await leaveDialogs()).toBe(true);
  expect(inject(ModalEngineService).dialogs).toEqual([]);
  // One question per attempt, both for the dialog with changes.
  expect(cancel).toHaveBeenCalledTimes(2);
});
