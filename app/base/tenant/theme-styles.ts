import { ColorService } from "@/base/colors/color.service";
import { inject } from "@/registry";
import { calm, type ThemedLook } from "./derived-colors";
import { getTopBarStyles } from "./top-bar";

/** Of the surfaces in the style sheets, the one on which coloured text is hardest to read. */
const HARDEST_GROUND = { light: "#f3f4f4", dark: "#232628" };
/** Of the texts in the style sheets, the one that is hardest to read on a coloured ground. */
const HARDEST_TEXT = { light: "#5a6268", dark: "#a3acb3" };

type Styles = Record<string, string>;

/** Every colour that the style sheets take from a company, by the name of its style property. */
export function getThemeStyles(look: ThemedLook, isDark: boolean): Styles {
  const colors = inject(ColorService);
  const pick = (light: string, dark: string) => (isDark ? dark : light);
  const raise = (color: string) => colors.lightenHexAbsoluteIfThresholdExceeded(color);
  const soften = (color: string) =>
    raise(colors.reduceSaturationHexAbsoluteIfThresholdExceeded(color));

  const { primaryColor, secondaryColor } = look;
  const primaryLight = getPrimaryLight(look);
  const secondaryLight = look.secondaryColorLight || look.secondaryColorLightDefault;
  const notice = look.noticeColor || look.noticeColorDefault;
  const warning = look.warningColor || look.warningColorDefault;
  const link = look.externalLinkColor || look.externalLinkColorDefault;
  const linkHover = colors.lightenHex(link, 20);

  const shownPrimary = pick(primaryColor, soften(primaryColor));
  const shownSecondary = pick(secondaryColor, soften(secondaryColor));
  const shownWarning = pick(warning, raise(warning));
  const shownLink = pick(link, raise(link));
  const ground = pick(HARDEST_GROUND.light, HARDEST_GROUND.dark);

  return {
    "--vlPrimaryColor": primaryColor,
    "--vlSecondaryColor": secondaryColor,
    "--vlTertiaryColor": primaryColor,
    "--vlQuaternaryColor": primaryColor,
    "--vlPrimaryColorLight": primaryLight,
    "--vlSecondaryColorLight": secondaryLight,
    "--vlWarningColorRgb": colors.hexToRgb(warning) ?? "",
    ...getShades("--vlPrimaryColorHSL", primaryColor),
    ...getShades("--vlSecondaryColorHSL", secondaryColor),
    ...getSchemeStyles(look),

    "--theme-primary-color": shownPrimary,
    "--theme-primary-color-light": pick(primaryLight, shownPrimary),
    "--theme-secondary-color": shownSecondary,
    "--theme-secondary-color-light": pick(secondaryLight, shownSecondary),
    "--vlWarningColor": shownWarning,
    "--vlWarningColorLight": pick(colors.lightenHexAbsolute(warning, 80), warning),
    "--vlNoticeColor": colors.getReadableColor(
      pick(notice, calm(notice, 20)),
      pick(HARDEST_TEXT.light, HARDEST_TEXT.dark),
    ),
    "--vlExternalLinkColor": shownLink,
    "--vlExternalLinkColorHover": pick(
      linkHover,
      colors.darkenHexAbsoluteIfThresholdExceeded(linkHover),
    ),
    "--vlPrimaryColorLightRichTextEditor": `${shownPrimary}40`,
    "--inputSelectArrow-p": getSelectArrow(shownPrimary),
    ...getTopBarStyles(look, isDark),

    ...getControlStyles("primary", shownPrimary, ground),
    ...getControlStyles("secondary", shownSecondary, ground),
    ...getControlStyles("negative", shownWarning, ground),
    "--vl-link": colors.getReadableColor(shownLink, ground),
  };
}

/** The colours of the header of the dialog on top. */
export function getHeaderStyles(ground: string, accent: string): Styles {
  const colors = inject(ColorService);
  return {
    "--vlModalCustomColorPrimary": ground,
    "--vlModalCustomColorSecondary": accent,
    "--vlModalCustomColorScrollbar": colors.isLightColor(ground) ? "" : ground,
    "--vl-modal-header-text": colors.getTextColor(ground),
  };
}

export function getPrimaryLight(look: ThemedLook): string {
  return look.primaryColorLight || look.primaryColorLightDefault;
}

function getShades(name: string, color: string): Styles {
  const colors = inject(ColorService);
  const hsl = colors.getHslObject(color);
  return {
    [name]: colors.hslObjectToHsl(hsl),
    [`${name}--darkened-05`]: colors.darkenHsl(hsl, 5),
    [`${name}--lightened-05`]: colors.lightenHsl(hsl, 5),
    [`${name}--lightened-20`]: colors.lightenHsl(hsl, 20),
    [`${name}--tinted`]: colors.tintHsl(hsl, 97),
  };
}

function getSchemeStyles(look: ThemedLook): Styles {
  const styles: Styles = {};
  look.backgroundColorSchemeMergeOriginal.forEach((color, position) => {
    const name = `--vlbackgroundSchemeColor${position + 1}`;
    styles[name] = color;
    styles[`${name}Light`] = look.backgroundColorSchemeLightMerge[position] ?? color;
  });
  return styles;
}

/**
 * A colour of the controls: as text on the app's surfaces, and the text on what is filled with it. So
 * both can be read, whatever the company has chosen.
 */
function getControlStyles(name: string, color: string, ground: string): Styles {
  const colors = inject(ColorService);
  return {
    [`--q-${name}`]: colors.getReadableColor(color, ground),
    [`--vl-on-${name}`]: colors.getTextColor(color),
  };
}

function getSelectArrow(color: string): string {
  const polygon = `<polygon points='0 0,8.708 12.067,17.417 0' fill='${color.replace("#", "%23")}'/>`;
  const svg = `<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 17.417 12.067'>${polygon}</svg>`;
  return `url("data:image/svg+xml;utf8,${svg}")`;
}
