import { markRaw } from "vue";
import { VlKeyboardService } from "@/base/keyboard/vl-keyboard.service";
import { keepWayBack } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { Config } from "@/config";
import { Live } from "@/live";
import { inject } from "@/registry";
import type { DialogView } from "./dialog";
import { type DialogAnimation, type ModalOpenOptions, OpenDialog } from "./open-dialog";

/** Opens and stacks the dialogs of the app. Only the catalogue of dialogs calls it. */
export class ModalEngineService extends Live {
  /** Lowest first. */
  dialogs: OpenDialog[] = [];
  /** How often each view has been asked for. */
  private readonly requests = new Map<DialogView, number>();

  /** Resolves with the value that the dialog is closed with, and with null when it is dismissed. */
  showFromBottom(view: DialogView, parameters: object, options?: ModalOpenOptions) {
    return this.show(view, parameters, "slide-in-up", options);
  }

  showFromRight(view: DialogView, parameters: object, options?: ModalOpenOptions) {
    return this.show(view, parameters, "slide-in-right", options);
  }

  isModalDialogOpen(): boolean {
    return this.dialogs.length > 0;
  }

  private async show(
    loadView: DialogView,
    parameters: object,
    slide: DialogAnimation,
    options?: ModalOpenOptions,
  ): Promise<unknown> {
    const request = (this.requests.get(loadView) ?? 0) + 1;
    this.requests.set(loadView, request);
    const user = inject(UserService);
    const { signInNumber } = user;
    const view = markRaw((await loadView()).default);
    // Who waits for a slow connection clicks again: only the last click opens the dialog.
    if (request !== this.requests.get(loadView)) return null;
    if (signInNumber !== user.signInNumber && !options?.dontCloseOnAutomaticSignOut) return null;
    const animation = Config.ScreenDimensions.isPhone ? slide : "fade-in";
    const { theme } = inject(TenantConfigurationService);
    return new Promise((resolve) => {
      const dialog: OpenDialog = new OpenDialog(parameters, {
        ...options,
        view,
        animation,
        whenClosed: (result) => {
          this.dialogs = this.dialogs.filter((open) => open !== dialog);
          theme.removeThemeColorFromStack();
          resolve(result);
        },
      });
      this.dialogs.push(dialog);
      keepWayBack();
      theme.pushThemeColorPrimaryColor();
      inject(VlKeyboardService).closeKeyboard();
    });
  }
}
