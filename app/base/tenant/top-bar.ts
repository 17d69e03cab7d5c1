import { ColorService } from "@/base/colors/color.service";
import { inject } from "@/registry";
import type { ThemedLook } from "./derived-colors";

const LIGHT_TEXT = "#fdfdfd";
const DARK_TEXT = "#363738";

/** What bars and menus look like that have no colour of the company. */
export function getPlainBarColor(isDark: boolean): string {
  return isDark ? "#232628" : "#fdfdfd";
}

/** Whether the top bar is plain: the company wants it so, or its colour is close to white. */
export function hasLightTopBar(look: ThemedLook): boolean {
  return look.topBarThemeColorEnabled || inject(ColorService).isLightColor(getOwnColor(look), 90);
}

/** The colour that the top bar has on the screen. */
export function getTopBarColor(look: ThemedLook, isDark: boolean): string {
  return hasLightTopBar(look) ? getPlainBarColor(isDark) : getOwnColor(look);
}

export function getTopBarStyles(look: ThemedLook, isDark: boolean): Record<string, string> {
  const background = getTopBarColor(look, isDark);
  const needsLight = inject(ColorService).getContrastColor(background) === "white";
  const text = needsLight ? LIGHT_TEXT : DARK_TEXT;
  const isPlain = hasLightTopBar(look);
  const primary = isPlain ? "var(--q-primary)" : text;
  const secondary = isPlain ? "var(--q-secondary)" : look.topBarButtonSecondaryColorDefault;
  return {
    "--vlTopBarBackgroundColor": background,
    "--vlTopBarTextColor": text,
    "--vlTopBarActionButtonIconColor": primary,
    "--vlTopBarButtonPrimaryColor": (!isPlain && look.topBarButtonPrimaryColor) || primary,
    "--vlTopBarButtonSecondaryColor": (!isPlain && look.topBarButtonSecondaryColor) || secondary,
  };
}

function getOwnColor(look: ThemedLook): string {
  return look.topBarBackgroundColor || look.topBarBackgroundColorDefault;
}
