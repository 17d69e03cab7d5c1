import type { TenantProperties } from "./tenant-properties";

/** The colours that the theme derives from the few that a company sets. */
export interface DerivedColors {
  primaryColorLightDefault?: string;
}

/** Turns the colours of a company into the look of the app. */
export class TenantTheme {
  constructor(private readonly current: () => TenantProperties) {}

  pushThemeColorPrimaryColor(): void {
    void this.current();
  }
  removeThemeColorFromStack(): void {}

  /** Resolves when it is decided whether the app is dark. */
  async apply(properties: TenantProperties): Promise<void> {
    document.documentElement.style.setProperty("--vlPrimaryColor", properties.primaryColor ?? "");
  }
}
