import { ColorService } from "@/base/colors/color.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { inject } from "@/registry";
import type { Channel } from "./channel";

export interface ChannelColors {
  channelColor: string;
  channelColorBackground: string;
  /** Signs on it are dark. */
  isChannelColorBright: boolean;
  /** Text on it is white. */
  isChannelColorBackgroundDark: boolean;
}

const INK = "#1a1d20";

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
      isChannelColorBackgroundDark: isDarkMode,
    };
  }
  const background = isDarkMode ? color : asGround(light);
  return {
    channelColor: color,
    channelColorBackground: background,
    isChannelColorBright: colors.getContrastColor(color) === "black",
    isChannelColorBackgroundDark: colors.isReadable("#ffffff", background),
  };
}

/** Where neither white nor ink can be read on a colour, it gets a little lighter. */
function asGround(color: string): string {
  const colors = inject(ColorService);
  return colors.isReadable("#ffffff", color) ? color : colors.getReadableColor(color, INK);
}
