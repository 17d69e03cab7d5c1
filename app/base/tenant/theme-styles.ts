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
  const notice = look.noticeColor || look.noticeColorDefault;
  const warning = look.warningColor || look.warningColorDefault;
  const link = look.externalLinkColor || look.externalLinkColorDefault;

  const shownPrimary = pick(primaryColor, look.primaryColorLight || soften(primaryColor));
  const shownSecondary = pick(secondaryColor, look.secondaryColorLight || soften(secondaryColor));
  const shownWarning = pick(warning, raise(warning));
  const ground = pick(HARDEST_GROUND.light, HARDEST_GROUND.dark);
  const text = pick(HARDEST_TEXT.light, HARDEST_TEXT.dark);

  return {
    "--theme-primary-color": shownPrimary,
    "--theme-secondary-color": shownSecondary,
    "--vlWarningColor": shownWarning,
    "--theme-primary-color-light":
      look.primaryColorLight && !isDark
        ? colors.getReadableColor(look.primaryColorLight, text)
        : "",
    "--vlNoticeColor": colors.getReadableColor(pick(notice, calm(notice, 20)), text),
    "--vl-link": colors.getReadableColor(pick(link, raise(link)), ground),
    ...getSchemeStyles(look),
    ...getTopBarStyles(look, shownSecondary, isDark),
    ...getControlStyles("primary", shownPrimary, ground),
    ...getControlStyles("secondary", shownSecondary, ground),
    ...getControlStyles("negative", shownWarning, ground),
  };
}

/** The colours of the header of the dialog on top. */
export function getHeaderStyles(color: string, isDark: boolean): Styles {
  const colors = inject(ColorService);
  const ground = isDark ? HARDEST_GROUND.dark : HARDEST_GROUND.light;
  return {
    "--vlModalCustomColorPrimary": color,
    "--vlModalCustomColorScrollbar": colors.isLightColor(color)
      ? ""
      : colors.getReadableColor(color, ground),
  };
}

function getSchemeStyles(look: ThemedLook): Styles {
  return Object.fromEntries(
    look.backgroundColorSchemeMergeOriginal.map((color, position) => [
      `--vlbackgroundSchemeColor${position + 1}`,
      color,
    ]),
  );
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
