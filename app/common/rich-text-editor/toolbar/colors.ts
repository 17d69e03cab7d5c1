import { mdiCircle, mdiFormatColorText, mdiMarker, mdiWaterOff } from "@quasar/extras/mdi-v7";
import { ColorService } from "@/base/colors/color.service";
import { t, type TextKey } from "@/base/language/texts";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { inject } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import type { Tool } from "./tool";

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
function colorsWith(alpha: string): { text: string; color: string }[] {
  const { primaryColor, secondaryColor } = inject(TenantConfigurationService).getTenantProperties();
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

const colorTool = (label: string, icon: string, property: string, alpha: string): Tool => ({
  label,
  icon,
  async run(text, event) {
    const none = {
      text: t("rich-text-editor.color.none"),
      icon: mdiWaterOff,
      onTap: () => text.styleText(property, null),
    };
    const colors = colorsWith(alpha).map(({ text: name, color }) => ({
      text: name,
      icon: mdiCircle,
      iconColor: color,
      onTap: () => text.styleText(property, color),
    }));
    await inject(VlActionSheetService).show(
      { buttons: [none, ...colors], position: "down" },
      event,
    );
    text.editor.commands.focus();
  },
});

export const fontColor = () =>
  colorTool(t("rich-text-editor.tool.font_color"), mdiFormatColorText, "color", "100%");
export const backgroundColor = () =>
  colorTool(
    t("rich-text-editor.tool.background_color"),
    mdiMarker,
    "background-color",
    "var(--theme-alpha)",
  );
