import type { TextKey } from "@/base/language/texts";
import { DialogController } from "@/ui/modal/dialog";
import { DEFAULT_COLOR, getColorIndexes } from "./color-scheme";

interface ColorSchemeChooserParameters {
  helpTextTranslationKey?: TextKey;
  selectedColorIndex: string;
  /** Offers no colour at all, too. */
  whiteAsDefaultColor?: boolean;
}

/** Offers the colours of the company. The opener gets the index of the chosen one. */
export class ColorSchemeChooserDialogController extends DialogController<
  ColorSchemeChooserParameters,
  string
> {
  readonly helpTextTranslationKey = this.parameters.helpTextTranslationKey;
  readonly selectedColorIndex = this.parameters.selectedColorIndex;
  readonly colorIndexes = [
    ...(this.parameters.whiteAsDefaultColor ? [DEFAULT_COLOR] : []),
    ...getColorIndexes(),
  ];
}
