/*
 * Checks the multiselect controller directly, with a spy for closing, and then the width that the
 * modal service chooses for its dialog. The second part puts a stub in the engine's place, so no
 * dialog is rendered.
 */
import { expect, test, vi } from "vitest";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject, provide } from "@/registry";
import { ModalEngineService } from "@/ui/modal/modal-engine.service";
import { MultiSelectController, type SelectOption } from "./multiselect.controller";

const option = (value: string, isChecked: boolean, disabled = false): SelectOption => ({
  value,
  description: value,
  isChecked,
  disabled,
});

test("what a person may not change stays as it is, and so does what the opener holds", () => {
  const selectOptions = [
    option("on", true),
    option("off", false),
    option("fixed on", true, true),
    option("fixed off", false, true),
  ];
  const close = vi.fn();
  const dialog = new MultiSelectController({ selectOptions }, close);
  const checked = () =>
    dialog.selectOptions.filter(({ isChecked }) => isChecked).map(({ value }) => value);

  dialog.deselectAllOptions();
  expect(checked()).toEqual(["fixed on"]);
  dialog.selectAllOptions();
  expect(checked()).toEqual(["on", "off", "fixed on"]);
  // Selecting all has just checked "off" in the dialog's copy; the opener's own option must still
  // be unchecked.
  expect(selectOptions[1]?.isChecked).toBe(false);
  dialog.save();
  expect(close).toHaveBeenCalledWith(dialog.selectOptions);
});

// Seven options are the most that still get a narrow dialog; the eighth makes it wide.
test.each([
  [7, true],
  [8, false],
])("for %i options the dialog is narrow: %s", async (count, isNarrow) => {
  const showFromRight = vi.fn(async () => null);
  provide(ModalEngineService, { showFromRight });
  const selectOptions = Array.from({ length: count }, (_, index) => option(String(index), false));
  await inject(VlModalService).showMultiSelect({ selectOptions });
  expect(showFromRight).toHaveBeenCalledWith(expect.anything(), expect.anything(), { isNarrow });
});
