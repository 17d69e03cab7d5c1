import {
  type Component,
  inject as injectFromParent,
  type InjectionKey,
  provide as provideToChildren,
} from "vue";
import { Controller, useController } from "@/controller";
import { inject } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";

/** An open dialog, as its view and its controller know it. */
export interface DialogContext {
  readonly parameters: object;
  /** The id of the element that names the dialog. */
  readonly titleId: string;
  /** Closes the dialog; its opener gets the result. */
  closeModal(result?: unknown): void;
  controller?: Dismissable;
  /** It was closed, and nobody has decided what becomes of what is written in it. */
  readonly isCutShort: boolean;
}

/** What an open dialog asks of its controller. */
type Dismissable = Pick<DialogController, "cancel" | "hasUnsavedChanges">;

export type DialogView = () => Promise<{ default: Component }>;

/** What stands behind a dialog. `P` is what its opener gives it, `R` what the opener gets back. */
export abstract class DialogController<P extends object = object, R = unknown> extends Controller {
  constructor(
    protected readonly parameters: P,
    readonly closeModal: (result?: R) => void,
  ) {
    super();
  }

  /** Escape, the back button and the close control. Nobody loses changes without being asked. */
  async cancel(): Promise<void> {
    if (this.hasUnsavedChanges()) {
      const sheets = inject(VlActionSheetService);
      const mayDismiss = await sheets.showConfirmCancelActionSheet(this.dismissQuestion);
      if (!mayDismiss) return;
    }
    this.closeModal();
  }

  /** Names what would be lost. Without it, the question is a general one. */
  protected get dismissQuestion(): string | undefined {
    return undefined;
  }

  /** For dialogs in which something is edited. */
  hasUnsavedChanges(): boolean {
    return false;
  }
}

const dialogKey: InjectionKey<DialogContext> = Symbol("dialog");

export function provideDialog(context: DialogContext): void {
  provideToChildren(dialogKey, context);
}

/** The dialog around what is being set up, if there is one. */
export const findDialog = () => injectFromParent(dialogKey, undefined);

/** The dialog that is being set up. */
export function useDialogContext(): DialogContext {
  const context = findDialog();
  if (!context) throw new Error("There is no dialog around this view");
  return context;
}

/** Makes the controller of the dialog that is being set up. */
export function useDialog<T extends Controller & Dismissable, P extends object, R>(
  controllerClass: new (parameters: P, closeModal: (result?: R) => void) => T,
): T {
  const context = useDialogContext();
  const controller = useController(controllerClass, context.parameters as P, context.closeModal);
  context.controller = controller;
  return controller;
}
