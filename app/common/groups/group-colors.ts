/*
 * Picks the colours for a group's own screens from the tenant's two colour schemes, the theme and
 * dark mode. Chats and groups without a usable colour get one shared set of CSS variables, and the
 * default colour becomes plain black or white. For the others, the stored colour is a position
 * that is looked up in both schemes, and the colour service then judges what reads well on the
 * result.
 */
import { ColorService } from "@/base/colors/color.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { DEFAULT_COLOR } from "@/common/color-scheme/color-scheme";
import { inject } from "@/registry";
import type { Group } from "./group";

export interface GroupColors {
  groupColor: string;
  groupColorBackground: string;
  /** Signs on it are dark. */
  isGroupColorBright: boolean;
  /** What text on it is written in. */
  groupColorText: string;
  isGroupColorBackgroundBright: boolean;
}

/** What chats have, and groups without a colour. */
const COLORLESS: GroupColors = {
  groupColor: "var(--theme-primary-color)",
  groupColorBackground: "var(--vlNoticeColor)",
  isGroupColorBright: false,
  groupColorText: "var(--vl-on-primary)",
  isGroupColorBackgroundBright: false,
};

/** The colours of a group's own screens. */
export function groupColors({ rapid, options }: Pick<Group, "rapid" | "options">): GroupColors {
  const index = options?.color;
  if (rapid || !index) return COLORLESS;
  const tenant = inject(TenantConfigurationService);
  const isDark = tenant.theme.isDarkModeEnabled();
  // Compared before the lookup below, so the default colour is never taken for a position in the
  // schemes.
  if (index === DEFAULT_COLOR) {
    const neutral = isDark ? "black" : "white";
    return {
      groupColor: neutral,
      groupColorBackground: neutral,
      isGroupColorBright: !isDark,
      groupColorText: isDark ? "white" : "black",
      isGroupColorBackgroundBright: true,
    };
  }
  const { backgroundColorSchemeMerge, backgroundColorSchemeLightMerge } =
    tenant.getTenantProperties();
  // The position counts from zero: "1" picks the second entry. One past the end, or one that is no
  // number, gives undefined and ends in the colourless set.
  const groupColor = backgroundColorSchemeMerge?.[Number(index)];
  const light = backgroundColorSchemeLightMerge?.[Number(index)];
  // The company may have had more colours once.
  if (!groupColor || !light) return COLORLESS;
  // Only the background follows dark mode, where it equals `groupColor`.
  const groupColorBackground = isDark ? groupColor : light;
  const colors = inject(ColorService);
  return {
    groupColor,
    groupColorBackground,
    isGroupColorBright: colors.getContrastColor(groupColor) === "black",
    groupColorText: colors.getTextColor(groupColor),
    isGroupColorBackgroundBright: colors.isLightColor(groupColorBackground),
  };
}
