import { mdiUndo } from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import { Live } from "@/live";
import { controlOf } from "./open-panel";
import { type ActionSheetOptions, OpenSheet } from "./open-sheet";

/** Shows the menus of what can be done with something. */
export class VlActionSheetService extends Live {
  /** There is one at a time. */
  sheet?: OpenSheet;

  /** Resolves with what the tapped button gives. The sheet opens at the control that was clicked. */
  show<T>(options: ActionSheetOptions<T>, event?: Event): Promise<T | undefined> {
    this.sheet?.dismiss();
    const control = event && controlOf(event);
    return new Promise((resolve) => {
      this.sheet = new OpenSheet(options, control, (result) => {
        this.sheet = undefined;
        resolve(result as T | undefined);
      });
    });
  }

  /** Asks whether what was changed may be lost. */
  async showConfirmCancelActionSheet(title = t("common.label.confirm_cancel_edit")) {
    const dismiss = {
      text: t("common.asbutton.dismiss_changes"),
      icon: mdiUndo,
      isNegative: true,
      onTap: () => true,
    };
    return Boolean(await this.show({ title, buttons: [dismiss] }));
  }
}
