import { Dark } from "quasar";
import { VlKeyboardService } from "@/base/keyboard/vl-keyboard.service";
import { VlLocalSettings } from "@/base/storage/vl-local-settings";
import { Config } from "@/config";
import { inject } from "@/registry";
import type { TenantProperties } from "./tenant-properties";

type Themes = Pick<TenantProperties, "themeMobile" | "themeDesktop">;

const systemPrefersDark = () => matchMedia("(prefers-color-scheme: dark)");

/** What the company has chosen for devices like this one. */
export function themeOfCompany({ themeMobile, themeDesktop }: Themes) {
  return Config.isMobileOrTablet ? themeMobile : themeDesktop;
}

/** A person's own choice goes before that of the company. */
export function appearanceFor(company: Themes) {
  return inject(VlLocalSettings).getAppTheme() || themeOfCompany(company);
}

/** Where nobody has chosen, the system decides. */
export function isDark(appearance: ReturnType<typeof appearanceFor>): boolean {
  return appearance === "DARK" || (appearance !== "LIGHT" && systemPrefersDark().matches);
}

export function onSystemAppearance(listener: () => void): void {
  systemPrefersDark().addEventListener("change", listener);
}

export function showDarkMode(isDark: boolean): void {
  for (const element of [document.documentElement, document.body]) {
    element.classList.toggle("dark-mode", isDark);
  }
  Dark.set(isDark);
  inject(VlKeyboardService).setKeyboardStyle(isDark);
  // Colours what the browser draws itself: scroll bars, the ground beneath the page.
  const scheme = document.querySelector<HTMLMetaElement>("meta[name=color-scheme]");
  if (scheme) scheme.content = isDark ? "dark" : "light";
}
