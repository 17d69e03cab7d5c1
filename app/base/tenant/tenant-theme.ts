import { appEvents } from "@/base/events/app-events";
import { APPEARANCE, FIRST_STYLES } from "@/base/storage/stored-names";
import { VlLocalSettings } from "@/base/storage/vl-local-settings";
import { Live } from "@/live";
import { inject } from "@/registry";
import { appearanceFor, isDark, onSystemAppearance, showDarkMode } from "./dark-mode";
import { deriveColors, type Look, type ThemedLook } from "./derived-colors";
import { colorSurroundings } from "./surroundings";
import type { TenantProperties } from "./tenant-properties";
import { getHeaderStyles, getThemeStyles } from "./theme-styles";
import { getPlainBarColor, getTopBarColor, hasLightTopBar } from "./top-bar";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** The look was chosen anew. It may be as dark as before. */
    "tenant:dark-mode-changed": void;
  }
}

/** The colours of a bar, and of what is filled with the company's own. */
const STYLES_OF_BARS = [
  "--vlTopBarBackgroundColor",
  "--vlTopBarTextColor",
  "--theme-primary-color",
  "--vl-on-primary",
];

/** What the app looks like until a company is known, and where one has no colours. */
const APP_COLORS = { primaryColor: "#1f6f5c", secondaryColor: "#c2541d" };

/** The colours that others give by name. */
const HEX: Record<string, string> = { white: "#ffffff", black: "#000000" };

/** Turns the colours of a company into the look of the app. */
export class TenantTheme extends Live {
  /**
   * The colours of the headers that lie over the page, lowest first. The top one colours what surrounds
   * the app, too. Another look colours them anew.
   */
  private readonly headers: (() => string)[] = [];
  /** For the dialogs alone: a style of the whole page makes the browser go through all of it. */
  headerStyles: Record<string, string> = {};
  private isDark = false;
  private look!: ThemedLook;
  /** What is shown is no company's yet: the next start must not begin with it. */
  private isTrial = false;

  constructor() {
    super();
    const lastLook = inject(VlLocalSettings).getLastUsedTenantProperties();
    // The start shows it in a moment.
    if (lastLook) this.look = lastLook as ThemedLook;
    else this.show({ ...APP_COLORS });
    onSystemAppearance(() => {
      this.show(this.look);
      this.announce();
    });
  }

  isDarkModeEnabled(): boolean {
    return this.isDark;
  }

  /** As the company has chosen it, whatever is made of it to be read. */
  get primaryColor(): string {
    return this.look.primaryColor;
  }

  /** Shows the look of a company, and adds the colours that it does not set to its record. */
  apply(properties: Partial<TenantProperties>): void {
    properties.primaryColor ||= APP_COLORS.primaryColor;
    properties.secondaryColor ||= APP_COLORS.secondaryColor;
    this.isTrial = false;
    this.show(properties as Look);
  }

  /** As `apply`, for a record that is being edited: it fails while a main colour is missing. */
  updateColorTenantProperties(properties: Partial<TenantProperties>): void {
    if (!hasMainColors(properties)) throw new Error("TenantTheme: A main colour is missing");
    this.isTrial = true;
    this.show(properties);
  }

  /** As `apply`, and tells those who hold colours of their own. */
  updateTheme(properties: Partial<TenantProperties>): void {
    this.apply(properties);
    this.announce();
  }

  private announce(): void {
    setTimeout(() => appEvents.emit("tenant:dark-mode-changed"));
  }

  private show(look: Look): void {
    look.topBarBackgroundColor ||= look.topBarColor;
    const appearance = appearanceFor(look);
    this.isDark = isDark(appearance);
    this.look = Object.assign(look, deriveColors(look, this.isDark));
    const styles = getThemeStyles(this.look, this.isDark);
    setStyles(styles);
    document.body.classList.toggle("top-bar-theme-border", hasLightTopBar(this.look));
    showDarkMode(this.isDark);
    this.showHeaderColors();
    if (this.isTrial) return;
    // The host page reads them at the next start, for what it shows until the first screen is there.
    const firstStyles = Object.fromEntries(STYLES_OF_BARS.map((name) => [name, styles[name]]));
    inject(VlLocalSettings).setProperty(FIRST_STYLES, firstStyles);
    inject(VlLocalSettings).setProperty(APPEARANCE, appearance);
  }

  pushThemeColorSidemenuOpen(): void {
    this.push(() => getPlainBarColor(this.isDark));
  }

  pushThemeColorPrimaryColor(): void {
    this.push(() => this.getHeaderColor());
  }

  /** Gives the dialog on top a colour of its own. */
  pushThemeColorToStack(color: string): void {
    this.headers.pop();
    this.push(() => HEX[color] ?? color);
  }

  removeThemeColorFromStack(): void {
    this.headers.pop();
    this.showHeaderColors();
  }

  private push(color: () => string): void {
    this.headers.push(color);
    this.showHeaderColors();
  }

  private showHeaderColors(): void {
    const top = this.headers.at(-1)?.();
    colorSurroundings(top ?? getTopBarColor(this.look, this.isDark));
    this.headerStyles = getHeaderStyles(top ?? this.getHeaderColor(), this.isDark);
  }

  private getHeaderColor(): string {
    const { primaryColor, primaryColorLight, primaryColorLightDefault } = this.look;
    return this.isDark ? primaryColor : primaryColorLight || primaryColorLightDefault;
  }
}

function hasMainColors(properties: Partial<TenantProperties>): properties is Look {
  return Boolean(properties.primaryColor && properties.secondaryColor);
}

function setStyles(styles: Record<string, string>): void {
  for (const [name, value] of Object.entries(styles)) {
    document.documentElement.style.setProperty(name, value);
  }
}
