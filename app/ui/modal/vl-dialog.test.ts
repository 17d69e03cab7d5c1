/*
 * Opens a real `VlDialog` with one field through the engine and presses Enter in it. On a phone
 * the key is prevented and the field loses the focus; elsewhere the key goes through and the field
 * keeps it.
 */
import { Quasar } from "quasar";
import { afterEach, expect, test, vi } from "vitest";
import { createApp, defineComponent, h } from "vue";
import { Config } from "@/config";
import { inject } from "@/registry";
import Dialogs from "./dialogs.vue";
import { ModalEngineService } from "./modal-engine.service";
import VlDialog from "./vl-dialog.vue";

afterEach(() => {
  Config.isMobileOrTablet = false;
});

test.each([true, false])("the Enter key in a field (phone: %s)", async (isPhone) => {
  Config.isMobileOrTablet = isPhone;
  const view = defineComponent(
    () => () => h(VlDialog, { title: "Date", doneLabel: "Save" }, () => h("input")),
  );
  const app = createApp(Dialogs).use(Quasar);
  app.mount(document.body.appendChild(document.createElement("div")));
  void inject(ModalEngineService).showFromBottom(async () => ({ default: view }), {});
  const field = await vi.waitUntil(() => document.querySelector("input"));
  field.focus();
  // It must be cancelable: otherwise `dispatchEvent` would answer true even where a listener
  // prevents the key.
  const press = new KeyboardEvent("keydown", { key: "Enter", bubbles: true, cancelable: true });
  // What nobody prevents sends the dialog.
  expect(field.dispatchEvent(press)).toBe(!isPhone);
  expect(document.activeElement === field).toBe(!isPhone);
  app.unmount();
});
