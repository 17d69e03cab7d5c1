import { t } from "@/base/language/texts";
import { untilLoaded } from "@/base/utils/until-loaded";

interface FontChoice {
  value: string;
  description: string;
  isDefault?: true;
}

/** The fonts on offer, and how wide their text runs beside that of Arial, in percent. */
const HEADING_FONTS: Record<string, number> = {
  "Alegreya Sans": 82,
  Alkatra: 91,
  "Archivo Narrow": 82,
  "Barlow Condensed": 75,
  Blinker: 84,
  Cuprum: 83,
  "Fira Sans": 94,
  Khand: 76,
  Kreon: 88,
  Roboto: 94,
  "Saira Condensed": 73,
  Ubuntu: 98,
  Voltaire: 79,
  "Yanone Kaffeesatz": 59,
};
const BODY_FONTS: Record<string, number> = {
  "Alegreya Sans": 85,
  Barlow: 95,
  "Fira Sans": 100,
  Roboto: 99,
  Ubuntu: 100,
};
const HEADING_FONT = "Archivo Narrow";
const BODY_FONT = "Roboto";
const VARIANTS = ["normal", "uppercase", "lowercase", "small-caps"] as const;

/** The style sheets of the fonts, by their path. They name the font files, which load when text needs them. */
const styleSheets = import.meta.glob([
  "/node_modules/@fontsource/*/{400,700}.css",
  "!/node_modules/@fontsource/{archivo-narrow,noto-emoji,roboto}/*",
]);
/** The usual fonts come with the app's own style sheet, those of their letters that few texts have later. */
import.meta.glob("/node_modules/@fontsource/{archivo-narrow,roboto}/{400,700}.css", {
  query: "?latin",
  eager: true,
});
const foreignLetters = import.meta.glob(
  "/node_modules/@fontsource/{archivo-narrow,roboto}/{400,700}.css",
  { query: "?foreign" },
);

/** Sets the whole app in the fonts that a company has chosen. */
export class FontService {
  getPossibleHeadingFonts(): FontChoice[] {
    return toChoices(HEADING_FONTS, HEADING_FONT);
  }

  getPossibleDefaultFonts(): FontChoice[] {
    return toChoices(BODY_FONTS, BODY_FONT);
  }

  getPossibleHeadingFontVariants(): FontChoice[] {
    return VARIANTS.map((value) => ({
      value,
      description: t(`appconfiguration.font_selector.font_variant.${value}`),
    }));
  }

  getFallbackHeadingFont(font = ""): string {
    return Object.hasOwn(HEADING_FONTS, font) ? font : HEADING_FONT;
  }

  getFallbackDefaultFont(font = ""): string {
    return Object.hasOwn(BODY_FONTS, font) ? font : BODY_FONT;
  }

  getFallbackHeadingFontVariant(variant?: string): string {
    return VARIANTS.find((known) => known === variant) ?? "normal";
  }

  applyHeadingFont(name?: string): void {
    const font = this.getFallbackHeadingFont(name);
    standIn("vl-heading-stand-in", " Bold", HEADING_FONTS[font]);
    setStyle("--headingFont", font);
    void load(font);
  }

  applyDefaultFont(name?: string): void {
    const font = this.getFallbackDefaultFont(name);
    standIn("vl-body-stand-in", "", BODY_FONTS[font]);
    setStyle("--defaultFont", font);
    void load(font);
  }

  /**
   * The letters of the neighbours' languages, of Vietnamese names, and signs lie in files of their own. When
   * one comes while somebody reads, the browser sets every line on the screen anew.
   */
  async loadForeignLetters(): Promise<void> {
    const { style } = document.documentElement;
    const fonts = ["--headingFont", "--defaultFont"].map((name) => style.getPropertyValue(name));
    await Promise.all(fonts.map((font) => load(font, foreignLetters)));
    const cuts = fonts.flatMap((font) => [`400 1em "${font}"`, `700 1em "${font}"`]);
    await Promise.all(cuts.map((cut) => document.fonts.load(cut, "łơ✓")));
  }

  applyHeadingFontVariant(variant?: string): void {
    const hasSmallCaps = variant === "small-caps";
    const isTransformed = variant === "uppercase" || variant === "lowercase";
    setStyle("--headingFontTransform", isTransformed ? variant : "");
    setStyle("--headingFontVariant", hasSmallCaps ? variant : "");
    setStyle("--sideMenuHeadingFontLetterSpacing", hasSmallCaps ? ".04em" : "");
  }
}

function toChoices(fonts: Record<string, number>, usual: string): FontChoice[] {
  return Object.keys(fonts).map((font) => ({
    value: font,
    description: font,
    ...(font === usual && { isDefault: true }),
  }));
}

function setStyle(name: string, value: string): void {
  document.documentElement.style.setProperty(name, value);
}

/** While a font loads, one that every device has stands in at the same width, so that no line moves. */
function standIn(family: string, cut: string, width = 100): void {
  const style = document.getElementById(family) ?? document.createElement("style");
  style.id = family;
  const sources = ["Arial", "Liberation Sans", "Roboto"].map((font) => `local("${font}${cut}")`);
  const rule = `@font-face { font-family: ${family}; src: ${sources}; size-adjust: ${width}% }`;
  // Another one sets the whole page anew.
  if (style.textContent === rule) return;
  style.textContent = rule;
  document.head.append(style);
}

/** Until the connection is there, the stand-in stays. */
async function load(font: string, sheets = styleSheets): Promise<void> {
  const folder = `/node_modules/@fontsource/${font.toLowerCase().replaceAll(" ", "-")}/`;
  const paths = Object.keys(sheets).filter((path) => path.startsWith(folder));
  await Promise.all(paths.map((path) => untilLoaded(sheets[path]!)));
}
