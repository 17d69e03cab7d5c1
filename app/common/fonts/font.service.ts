/** The fonts that a company has chosen. */
export class FontService {
  applyDefaultFont(_font?: string): void {}
  applyHeadingFont(_font?: string): void {}
  applyHeadingFontVariant(_variant?: string): void {}
}
