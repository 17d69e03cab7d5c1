import { ColorService } from "@/base/colors/color.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { inject } from "@/registry";
import type { Channel } from "./channel";

export interface ChannelColors {
  channelColor: string;
  channelColorBackground: string;
  isChannelColorBright: boolean;
  isChannelColorBackgroundBright: boolean;
  isChannelColorBackgroundDark: boolean;
}

/** The colours of a channel. Whoever is about to change those of the company hands them in. */
export function channelColors(
  { options }: Pick<Channel, "options">,
  properties: TenantProperties = inject(TenantConfigurationService).getTenantProperties(),
): ChannelColors {
  const colors = inject(ColorService);
  const isDarkMode = inject(TenantConfigurationService).theme.isDarkModeEnabled();
  const { backgroundColorSchemeMerge = [], backgroundColorSchemeLightMerge = [] } = properties;
  const index = Number(options?.color ?? -1);
  const color = backgroundColorSchemeMerge[index];
  const light = backgroundColorSchemeLightMerge[index];
  // The company may have had more colours once.
  if (!color || !light) {
    const neutral = isDarkMode ? "black" : "white";
    return {
      channelColor: neutral,
      channelColorBackground: neutral,
      isChannelColorBright: !isDarkMode,
      isChannelColorBackgroundBright: !isDarkMode,
      isChannelColorBackgroundDark: isDarkMode,
    };
  }
  const background = isDarkMode ? color : light;
  const isDark = colors.isDarkColor(background);
  const isBright = (one: string) => colors.isLight80Color(one) || (color === background && !isDark);
  return {
    channelColor: color,
    channelColorBackground: background,
    isChannelColorBright: isBright(color),
    isChannelColorBackgroundBright: isBright(background),
    isChannelColorBackgroundDark: isDark,
  };
}
