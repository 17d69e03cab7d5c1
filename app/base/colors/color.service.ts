/** Hue in whole degrees, saturation and lightness in percent with one decimal. */
interface Hsl {
  h: number;
  s: number;
  l: number;
}

/** What people can read text with, by the guidelines on accessibility. */
const READABLE_CONTRAST = 4.5;

/** Computes with colours that are written as "#rrggbb" or "#rgb", and answers them as "#rrggbb". */
export class ColorService {
  getHslObject(hex: string): Hsl {
    const [r, g, b] = toChannels(hex).map((channel) => channel / 255) as [number, number, number];
    const max = Math.max(r, g, b);
    const min = Math.min(r, g, b);
    const delta = max - min;
    const lightness = (max + min) / 2;

    let hue: number;
    if (delta === 0) hue = 0;
    else if (max === r) hue = (g - b) / delta;
    else if (max === g) hue = (b - r) / delta + 2;
    else hue = (r - g) / delta + 4;

    return {
      h: (Math.round(hue * 60) + 360) % 360,
      s: toPercent(delta === 0 ? 0 : delta / (1 - Math.abs(2 * lightness - 1))),
      l: toPercent(lightness),
    };
  }

  hexToHslObjectWithPercentages(hex: string): { h: number; s: string; l: string } {
    const { h, s, l } = this.getHslObject(hex);
    return { h, s: `${s}%`, l: `${l}%` };
  }

  hslToHex(h: number, s: number, l: number): string {
    const lightness = l / 100;
    const chroma = (1 - Math.abs(2 * lightness - 1)) * (s / 100);
    const second = chroma * (1 - Math.abs(((h / 60) % 2) - 1));
    const byHue = [
      [chroma, second, 0],
      [second, chroma, 0],
      [0, chroma, second],
      [0, second, chroma],
      [second, 0, chroma],
      [chroma, 0, second],
    ][Math.floor(h / 60)];
    if (!byHue) return "#000000";
    return toHex(byHue.map((part) => 255 * (part + lightness - chroma / 2)));
  }

  /** The same hue and saturation with another lightness. */
  lightenHexAbsolute(hex: string, lightness: number): string {
    if (!hex) return hex;
    const { h, s } = this.getHslObject(hex);
    return this.hslToHex(h, s, lightness);
  }

  /** Makes a dark colour light enough for a dark screen. Greens and cyans look lighter than others. */
  lightenHexAbsoluteIfThresholdExceeded(hex: string): string {
    const { h, l } = this.getHslObject(hex);
    const minimum = h > 40 && h < 210 ? 45 : 65;
    return l < minimum ? this.lightenHexAbsolute(hex, minimum) : hex;
  }

  /** Makes a light colour dark enough for white text. */
  darkenHexAbsoluteIfThresholdExceeded(hex: string, maximum?: number): string {
    const { h, l } = this.getHslObject(hex);
    const highest = maximum || (h > 200 && h < 280 ? 50 : 45);
    return l > highest ? this.lightenHexAbsolute(hex, highest) : hex;
  }

  reduceSaturationHexAbsoluteIfThresholdExceeded(hex: string): string {
    const { h, s, l } = this.getHslObject(hex);
    return s > 50 ? this.hslToHex(h, 50, l) : hex;
  }

  isLightColor(hex: string, threshold?: number): boolean {
    return this.getHslObject(hex).l > (threshold || 95);
  }

  /** What signs and short labels on the colour are drawn in: white, as long as it stands out. */
  getContrastColor(hex: string): "black" | "white" {
    return !hex || getLuminance(hex) > 0.26 ? "black" : "white";
  }

  /** What text on the colour is easiest to read in. */
  getTextColor(ground: string): "#000000" | "#ffffff" {
    return this.isReadable("#ffffff", ground) ? "#ffffff" : "#000000";
  }

  isReadable(text: string, ground: string): boolean {
    return getContrast(text, ground) >= READABLE_CONTRAST;
  }

  /** The colour itself, or the nearest lightness of it in which text on the ground can be read. */
  getReadableColor(hex: string, ground: string): string {
    if (this.isReadable(hex, ground)) return hex;
    const { l } = this.getHslObject(hex);
    const end = getLuminance(ground) > 0.18 ? 0 : 100;
    const moved = (steps: number) => this.lightenHexAbsolute(hex, l + steps * Math.sign(end - l));
    // Black or white can be read on every ground. The fewest steps towards it are found by halves.
    let [tooFew, enough] = [0, Math.ceil(Math.abs(end - l))];
    while (enough - tooFew > 1) {
      const between = Math.floor((tooFew + enough) / 2);
      if (this.isReadable(moved(between), ground)) enough = between;
      else tooFew = between;
    }
    return moved(enough);
  }
}

type Channels = [red: number, green: number, blue: number];

function toChannels(hex: string): Channels {
  const digits = hex.length === 4 ? hex.replace(/[^#]/g, "$&$&") : hex;
  if (digits.length !== 7) return [0, 0, 0];
  return [1, 3, 5].map((start) => parseInt(digits.slice(start, start + 2), 16)) as Channels;
}

function toHex(channels: number[]): string {
  const pairs = channels.map((channel) =>
    Math.round(Math.min(255, Math.max(0, channel)))
      .toString(16)
      .padStart(2, "0"),
  );
  return `#${pairs.join("")}`;
}

function toPercent(share: number): number {
  return Math.round(share * 1000) / 10;
}

/** How bright people see a colour, from 0 to 1. */
function getLuminance(hex: string): number {
  const [red, green, blue] = toChannels(hex).map((channel) => {
    const value = channel / 255;
    return value <= 0.03928 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4;
  }) as Channels;
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

/** From 1, for the same brightness, to 21, for black on white. */
export function getContrast(one: string, other: string): number {
  const [darker, lighter] = [getLuminance(one), getLuminance(other)].sort((a, b) => a - b);
  return (lighter! + 0.05) / (darker! + 0.05);
}
