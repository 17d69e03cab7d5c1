import { t, type TextKey } from "@/base/language/texts";
import { DialogController } from "@/ui/modal/dialog";

interface Parameters {
  elementList: { value: string; title?: string }[];
  dialogTitle: TextKey;
  dialogHelptext?: TextKey;
  /** Stands, with its number, for an element without a title. */
  emptyTitleKey: TextKey;
}

/** Lets people pick one of a few things by its name. The opener gets its value. */
export class ChooseElementController extends DialogController<Parameters, string> {
  readonly dialogTitle = this.parameters.dialogTitle;
  readonly dialogHelptext = this.parameters.dialogHelptext;

  get elements(): { value: string; title: string }[] {
    const { elementList, emptyTitleKey } = this.parameters;
    return elementList.map(({ value, title }, index) => ({
      value,
      title: title || `${t(emptyTitleKey)}\u00a0${index + 1}`,
    }));
  }
}
