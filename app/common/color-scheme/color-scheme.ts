import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { inject } from "@/registry";

/** The index for no colour of the company's: white, or black in dark mode. */
export const DEFAULT_COLOR = "-1";

/** A colour of the company for groups, channels and the like, and the light one beside it. */
export function getSchemeColor(index: string): { color?: string; colorLight?: string } {
  const { backgroundColorSchemeMerge, backgroundColorSchemeLightMerge } = inject(
    TenantConfigurationService,
  ).getTenantProperties();
  const position = Number(index || undefined);
  return {
    color: backgroundColorSchemeMerge?.[position],
    colorLight: backgroundColorSchemeLightMerge?.[position],
  };
}

export function getColorIndexes(): string[] {
  const { backgroundColorSchemeMerge = [] } = inject(
    TenantConfigurationService,
  ).getTenantProperties();
  return backgroundColorSchemeMerge.map((_, position) => String(position));
}
