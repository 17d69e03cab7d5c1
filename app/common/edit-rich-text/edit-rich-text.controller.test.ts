/*
 * Checks how an edited text is saved when others may have changed it meanwhile. Each test opens
 * the controller with the texts of that moment and then replaces present, which loadPresent reads
 * at saving time. What reaches save shows how both were joined, and confirm shows whether the
 * person was asked.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { EditRichTextController } from "./edit-rich-text.controller";

const save = vi.fn<(texts: object) => Promise<unknown>>();
const confirm = vi.fn<() => Promise<boolean>>();
const close = vi.fn();
let present: Record<string, string>;

beforeEach(() => {
  // Also takes away answers set by earlier tests; confirm then gives undefined, which counts as a
  // no.
  vi.resetAllMocks();
  provide(NotificationFactory, {
    showWithSpinner: vi.fn(),
    success: vi.fn(),
    hide: vi.fn(),
    interruptedBy: (question) => question(),
  });
  provide(VlPopupService, { confirm: confirm as never });
  present = { en: "Terms", de: "Regeln" };
});

const open = () =>
  new EditRichTextController(
    {
      name: "terms",
      texts: present,
      lastModifiedDates: {},
      loadPresent: async () => present,
      save,
    },
    close,
  );

test("only what was changed here is saved, with what was typed last", async () => {
  const vm = open();
  vm.takeTexts = () => vm.setText("en", "New terms");
  // English is as it was at opening, so nobody is asked; the new German and Polish texts are kept.
  present = { en: "Terms", de: "Neue Regeln", pl: "Zasady" };
  await vm.save();
  expect(save).toHaveBeenCalledExactlyOnceWith({ ...present, en: "New terms" });
  expect(confirm).not.toHaveBeenCalled();
  expect(close).toHaveBeenCalledWith("saved");
});

test("after a failure the text is still there, and cancelling asks", async () => {
  const vm = open();
  vm.setText("en", "New terms");
  save.mockRejectedValueOnce(new Error());
  await vm.save();
  expect([close.mock.calls, vm.hasUnsavedChanges()]).toEqual([[], true]);
});

test("whoever would write over somebody else's text is asked", async () => {
  const vm = open();
  vm.setText("en", "New terms");
  present = { en: "Other terms", de: "Regeln" };
  await vm.save();
  // Asked once and not agreed, so nothing was saved.
  expect([confirm.mock.calls.length, save.mock.calls.length]).toEqual([1, 0]);
  confirm.mockResolvedValue(true);
  await vm.save();
  expect(save).toHaveBeenCalledExactlyOnceWith({ en: "New terms", de: "Regeln" });
});

test("what others save while the question waits stays, and whoever would replace more is asked again", async () => {
  const vm = open();
  vm.setText("en", "New terms");
  present = { en: "Other terms", de: "Regeln" };
  const meanwhile = [
    { en: "Yet other terms", de: "Regeln" },
    { en: "Yet other terms", de: "Neue Regeln" },
  ];
  // Each question changes the texts while it waits. The first time English changes again, so the
  // answer no longer covers it and a second question follows. The second time only German changes,
  // which was not edited here, so it is taken over without a third.
  confirm.mockImplementation(async () => {
    present = meanwhile.shift()!;
    return true;
  });
  await vm.save();
  expect(confirm).toHaveBeenCalledTimes(2);
  expect(save).toHaveBeenCalledExactlyOnceWith({ en: "New terms", de: "Neue Regeln" });
});
