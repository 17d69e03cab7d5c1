import { appEvents } from "@/base/events/app-events";
import { inject } from "@/registry";
import { ModalEngineService } from "./modal-engine.service";

/**
 * Closes all dialogs for somebody who wants to go elsewhere, and asks before changes are lost. Answers
 * whether he goes.
 */
export async function leaveDialogs(): Promise<boolean> {
  const engine = inject(ModalEngineService);
  for (const dialog of engine.dialogs.toReversed()) {
    if (!dialog.controller?.hasUnsavedChanges()) continue;
    await dialog.controller.cancel();
    if (engine.dialogs.includes(dialog)) return false;
  }
  appEvents.emit("close-all-modals");
  return true;
}
