/*
 * Builds the menus that colour letters and what is behind them. Both offer the same list and
 * differ in the CSS property and the alpha. The entries are made from the colour found at the
 * cursor, and a tap hands property and colour to the text, or null for no colour.
 */
import { mdiCircle, mdiFormatColorText, mdiMarker, mdiWaterOff } from "@quasar/extras/mdi-v7";
import { ColorService } from "@/base/colors/color.service";
import { t, type TextKey } from "@/base/language/texts";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { inject } from "@/registry";
import { textStyleAt } from "./at-cursor";
import { menuTool, type Tool } from "./tool";

const HUES: [name: string, hue: number][] = [
  ["red", 0],
  ["orange", 30],
  ["yellow", 60],
  ["light_green", 90],
  ["green", 120],
  ["aquamarine", 150],
  ["turquoise", 180],
  ["light_blue", 210],
  ["blue", 240],
  ["purple", 270],
];

/** The alpha of a background follows the theme in which the text is read. */
export const OF_BACKGROUNDS = "var(--theme-alpha)";

export function colorsWith(alpha: string): { text: string; color: string }[] {
  const { primaryColor, secondaryColor } = inject(TenantConfigurationService).getTenantProperties();
  // A colour that is not configured becomes black. The alpha is put in as text, so a CSS variable
  // serves as well as a percentage.
  const ofCompany = (hex = "#000000") => {
    const { h, s, l } = inject(ColorService).hexToHslObjectWithPercentages(hex);
    return `hsl(${h}, ${s}, ${l}, ${alpha})`;
  };
  return [
    { text: t("rich-text-editor.color.grey"), color: `hsl(0, 0%, 60%, ${alpha})` },
    ...HUES.map(([name, hue]) => ({
      text: t(`rich-text-editor.color.${name}` as TextKey),
      color: `hsl(${hue}, 75%, 60%, ${alpha})`,
    })),
    { text: t("appconfiguration.label.primaryColor"), color: ofCompany(primaryColor) },
    { text: t("appconfiguration.label.secondaryColor"), color: ofCompany(secondaryColor) },
  ];
}

const colorTool = (label: string, icon: string, property: string, alpha: string): Tool =>
  menuTool({ label, icon }, (text) => {
    const present = textStyleAt(text, property);
    const none = {
      text: t("rich-text-editor.color.none"),
      icon: mdiWaterOff,
      isSelected: !present,
      onTap: () => text.styleText(property, null),
    };
    // A colour is marked as selected only if it is written exactly as here, such as `hsl(30, 75%,
    // 60%, 100%)` for orange letters. With any other spelling no entry is selected, not even the
    // one for none.
    const colors = colorsWith(alpha).map(({ text: name, color }) => ({
      text: name,
      icon: mdiCircle,
      iconColor: color,
      isSelected: color === present,
      onTap: () => text.styleText(property, color),
    }));
    return [none, ...colors];
  });

export const fontColor = () =>
  colorTool(t("rich-text-editor.tool.font_color"), mdiFormatColorText, "color", "100%");
export const backgroundColor = () =>
  colorTool(
    t("rich-text-editor.tool.background_color"),
    mdiMarker,
    "background-color",
    OF_BACKGROUNDS,
  );
