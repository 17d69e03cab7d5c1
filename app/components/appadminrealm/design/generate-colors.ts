import { ColorService } from "@/base/colors/color.service";
import { inject } from "@/registry";

/** Where the hues of the screen lie on the wheel of painters, on which opposite colours go well together. */
const WHEEL = [
  [0, 0],
  [60, 120],
  [120, 180],
  [240, 240],
  [360, 360],
] as const;

/** The colours of a company out of its main one: two that lie around the opposite hue. */
export function generateColors(primaryColor: string) {
  const colors = inject(ColorService);
  const { h } = colors.getHslObject(primaryColor);
  const opposite = toPainters(h) + 180;
  const accent = colors.hslToHex(toScreen(opposite + 9), 70, 45);
  const quiet = colors.hslToHex(toScreen(opposite - 9), 70, 45);
  return {
    secondaryColor: accent,
    warningColor: accent,
    noticeColor: colors.lightenHexAbsolute(quiet, 95),
  };
}

const toPainters = (hue: number) => convert(hue, 0, 1);
const toScreen = (hue: number) => convert(hue % 360, 1, 0);

function convert(hue: number, from: 0 | 1, to: 0 | 1): number {
  const next = WHEEL.findIndex((point) => point[from] > hue);
  const [start, end] = [WHEEL[next - 1]!, WHEEL[next]!];
  const share = (hue - start[from]) / (end[from] - start[from]);
  return start[to] + share * (end[to] - start[to]);
}
