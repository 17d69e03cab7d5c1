import { ColorService } from "@/base/colors/color.service";
import { inject } from "@/registry";
import type { ThemedLook } from "./derived-colors";

/** What stands on a bar, the first that can be read on it. One of the last two always can. */
const TEXTS = ["#fdfdfd", "#363738", "#ffffff", "#000000"];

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

export function getTopBarStyles(
  look: ThemedLook,
  secondaryColor: string,
  isDark: boolean,
): Record<string, string> {
  const colors = inject(ColorService);
  const background = getTopBarColor(look, isDark);
  const isPlain = hasLightTopBar(look);
  const own = (color?: string) => (!isPlain && color) || undefined;
  const readable = (color: string) => colors.getReadableColor(color, background);
  const primary = own(look.topBarButtonPrimaryColor);
  const text = primary
    ? readable(primary)
    : TEXTS.find((color) => colors.isReadable(color, background))!;
  return {
    "--vlTopBarBackgroundColor": background,
    "--vlTopBarTextColor": text,
    "--vlTopBarButtonPrimaryColor": isPlain ? "var(--q-primary)" : text,
    "--vlTopBarButtonSecondaryColor": readable(
      own(look.topBarButtonSecondaryColor) ?? secondaryColor,
    ),
  };
}

function getOwnColor(look: ThemedLook): string {
  return look.topBarBackgroundColor || look.topBarBackgroundColorDefault;
}
