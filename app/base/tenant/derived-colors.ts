import { ColorService } from "@/base/colors/color.service";
import { inject } from "@/registry";
import type { TenantProperties } from "./tenant-properties";

type MainColors = Required<Pick<TenantProperties, "primaryColor" | "secondaryColor">>;

/** What the theme reads of a company's record. */
export type Look = Partial<TenantProperties> & MainColors;
export type ThemedLook = Look & Required<DerivedColors>;

/** The colours that the theme derives from the few that a company sets, and adds to its record. */
export interface DerivedColors {
  primaryColorLightDefault?: string;
  secondaryColorLightDefault?: string;
  topBarBackgroundColorDefault?: string;
  topBarButtonPrimaryColorDefault?: string;
  topBarButtonSecondaryColorDefault?: string;
  noticeColorDefault?: string;
  warningColorDefault?: string;
  externalLinkColorDefault?: string;
  /** Seven colours for groups, channels and the like, and a light one beside each. */
  backgroundColorSchemeDefault?: string[];
  backgroundColorSchemeLightDefault?: string[];
  /** What is shown: the company's own entry, or the default in its place. Calmer in dark mode. */
  backgroundColorSchemeMerge?: string[];
  backgroundColorSchemeLightMerge?: string[];
  /** `backgroundColorSchemeMerge` as it is in light mode. */
  backgroundColorSchemeMergeOriginal?: string[];
}

const SCHEMES: Record<string, string[]> = {
  "1": ["#0f4c5c", "#804207", "#4d202c", "#2f3031", "#43334d", "#5d230f", "#31444d"],
  "2": ["#4109be", "#09808c", "#3d5a80", "#1861bb", "#914294", "#038c78", "#045b7e"],
  "3": ["#f95738", "#9e0059", "#78a604", "#ffba08", "#9d0606", "#48041c", "#691e06"],
  "4": ["#d6f5ff", "#efd6ff", "#d6ffdf", "#f5ffd6", "#ffe7d6", "#ddd6ff", "#ffdcd6"],
  "5": Array<string>(7).fill("#FFFFFF"),
};
/** What a company has that has chosen no scheme. */
const COLORED = ["#00B1E8", "#8D00E8", "#00D32D", "#0f8102", "#E55C00", "#2400D3", "#EF2200"];

export const schemeColors = (scheme = ""): string[] => SCHEMES[scheme] ?? COLORED;

export function deriveColors(look: Look, isDark: boolean): Required<DerivedColors> {
  const colors = inject(ColorService);
  const { primaryColor, secondaryColor } = look;
  const scheme = schemeColors(look.colorScheme);
  const merged = merge(look.backgroundColorScheme, scheme);
  const light = merged.map((color) => colors.lightenHexAbsolute(color, 92));
  return {
    primaryColorLightDefault: colors.lightenHexAbsolute(primaryColor, 82),
    secondaryColorLightDefault: colors.lightenHexAbsolute(secondaryColor, 82),
    topBarBackgroundColorDefault: primaryColor,
    topBarButtonPrimaryColorDefault: "#fdfdfd",
    topBarButtonSecondaryColorDefault: secondaryColor,
    noticeColorDefault: "#F8FDDD",
    warningColorDefault: "#EE441B",
    externalLinkColorDefault: primaryColor,
    backgroundColorSchemeDefault: scheme,
    backgroundColorSchemeLightDefault: light,
    backgroundColorSchemeMerge: isDark ? merged.map((color) => calm(color)) : merged,
    backgroundColorSchemeLightMerge: merge(look.backgroundColorSchemeLight, light),
    backgroundColorSchemeMergeOriginal: merged,
  };
}

/** The colour as it is easy on the eyes on a dark screen, behind light text. */
export function calm(color: string, highestLightness?: number): string {
  const colors = inject(ColorService);
  const pale = colors.reduceSaturationHexAbsoluteIfThresholdExceeded(color);
  return colors.darkenHexAbsoluteIfThresholdExceeded(pale, highestLightness);
}

/** The own entries of a company have gaps where the default holds. */
function merge(own: (string | null)[] | undefined, defaults: string[]): string[] {
  return defaults.map((color, position) => own?.[position] || color);
}
