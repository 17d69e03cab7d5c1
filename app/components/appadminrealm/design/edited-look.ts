import { watch } from "vue";
import type { EditedRecord } from "@/base/records/edited-record";
import { deriveColors, type Look } from "@/base/tenant/derived-colors";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { Live } from "@/live";
import { inject } from "@/registry";
import { isColor } from "./color-text";
import { generateColors } from "./generate-colors";

const MAIN_COLORS = ["primaryColor", "secondaryColor"] as const;

const BAR_COLORS = [
  "topBarBackgroundColor",
  "topBarButtonPrimaryColor",
  "topBarButtonSecondaryColor",
] as const;

/** What a company may leave to the theme, which then makes it of the main colours. */
export const OPTIONAL_COLORS = [
  "primaryColorLight",
  "secondaryColorLight",
  ...BAR_COLORS,
  "noticeColor",
  "warningColor",
  "externalLinkColor",
] as const;

export const BACKGROUNDS = ["backgroundColorScheme", "backgroundColorSchemeLight"] as const;

export type MainColor = (typeof MAIN_COLORS)[number];
export type OptionalColor = (typeof OPTIONAL_COLORS)[number];
type Backgrounds = (typeof BACKGROUNDS)[number];

/** The colours of a company while somebody chooses them. The running app shows each choice at once. */
export class EditedLook extends Live {
  private readonly tenant = inject(TenantConfigurationService);
  /** The other colours follow the primary one, until somebody chooses one of them. */
  private isGenerated = false;
  private isTried = false;
  private readonly stopTrying: () => void;

  constructor(private readonly edited: EditedRecord<TenantProperties>) {
    super();
    this.stopTrying = watch(
      () => (this.edited.hasChanges ? this.look : undefined),
      (look, tried) => {
        // Once the colours are saved, the next primary one takes the others along, too.
        const isTakenBack = MAIN_COLORS.some((name) => tried?.[name] !== this.edited.draft[name]);
        if (!look && isTakenBack) this.isGenerated = false;
        this.tryOn(look);
      },
    );
  }

  get isGenerateColorsViaPrimaryColorActivated(): boolean {
    return this.isGenerated;
  }

  set isGenerateColorsViaPrimaryColorActivated(isGenerated: boolean) {
    this.isGenerated = isGenerated;
    this.generateColorsViaPrimaryColor();
  }

  /** Every colour as it is seen: where there is none of the company's own, the default. */
  get colors(): Record<MainColor | OptionalColor, string> & Record<Backgrounds, string[]> {
    const look = this.complete;
    const derived = deriveColors(look, false);
    const optional = OPTIONAL_COLORS.map((name) => [name, look[name] || derived[`${name}Default`]]);
    return {
      ...(Object.fromEntries(optional) as Record<OptionalColor, string>),
      primaryColor: look.primaryColor,
      secondaryColor: look.secondaryColor,
      backgroundColorScheme: derived.backgroundColorSchemeMerge,
      backgroundColorSchemeLight: derived.backgroundColorSchemeLightMerge,
    };
  }

  change(name: MainColor | OptionalColor, color: string | undefined): void {
    this.set(name, color);
    if (name === "primaryColor") this.generateColorsViaPrimaryColor();
    else this.isGenerated = false;
  }

  /** Those before it that the company has not chosen stay as they are in the scheme. */
  changeBackground(name: Backgrounds, index: number, color?: string | null): void {
    const colors = [...(this.edited.draft[name] ?? [])];
    while (colors.length <= index) colors.push(null);
    colors[index] = color || null;
    this.edited.draft[name] = colors;
    this.isGenerated = false;
  }

  /** White by day and black by night, without a colour of the company. */
  choosePlainBar(isPlain: boolean): void {
    this.edited.draft.topBarThemeColorEnabled = isPlain;
    this.isGenerated = false;
  }

  changeColorScheme(scheme: TenantProperties["colorScheme"]): void {
    const { draft } = this.edited;
    draft.colorScheme = scheme;
    for (const name of BACKGROUNDS) if (draft[name]) draft[name] = [];
  }

  /** The company has its stored look again. */
  end(): void {
    this.stopTrying();
    if (this.isTried) this.tryOn(undefined);
  }

  /** Whether no colour is half typed. */
  get isComplete(): boolean {
    const { draft } = this.edited;
    return (
      MAIN_COLORS.every((name) => isColor(draft[name])) &&
      [
        ...OPTIONAL_COLORS.map((name) => draft[name]),
        ...BACKGROUNDS.flatMap((name) => draft[name] ?? []),
      ].every((color) => !color || isColor(color))
    );
  }

  /** The bar does without a colour that is half typed. */
  leaveOutIncompleteBarColors(): void {
    const { draft } = this.edited;
    for (const name of BAR_COLORS)
      if (draft[name] && !isColor(draft[name])) draft[name] = undefined;
  }

  /** As the app would look. While a main colour is being typed, the company's own stands in. */
  get complete(): Look {
    const { primaryColor, secondaryColor } = this.tenant.getTenantProperties() as Look;
    return { primaryColor, secondaryColor, ...this.look };
  }

  /** What was typed, without colours that are not complete yet. */
  private get look(): Partial<TenantProperties> {
    const look: Partial<TenantProperties> = { ...this.edited.draft };
    for (const name of [...MAIN_COLORS, ...OPTIONAL_COLORS]) {
      if (!isColor(look[name])) delete look[name];
    }
    for (const name of BACKGROUNDS) {
      look[name] = look[name]?.map((color) => (isColor(color) ? color : null));
    }
    return look;
  }

  private tryOn(look?: Partial<TenantProperties>): void {
    this.isTried = Boolean(look);
    if (!look || (look.primaryColor && look.secondaryColor)) {
      this.tenant.tryLook(look as TenantProperties | undefined);
    }
  }

  private generateColorsViaPrimaryColor(): void {
    const { draft } = this.edited;
    if (!this.isGenerated || !isColor(draft.primaryColor)) return;
    Object.assign(draft, generateColors(draft.primaryColor));
    for (const name of OPTIONAL_COLORS) {
      if (name !== "noticeColor" && name !== "warningColor") this.set(name, undefined);
    }
  }

  private set(name: MainColor | OptionalColor, color: string | undefined): void {
    const { draft } = this.edited;
    draft[name] = color;
    // Where there is no colour, the theme would take the one that the record has by its older name.
    if (name === "topBarBackgroundColor") draft.topBarColor = undefined;
  }
}
