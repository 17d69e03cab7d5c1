/** The colours and letters of a chart, as the style properties give them. */
export interface ChartLook {
  /** One a series or slice; then they begin anew. */
  tones: string[];
  text: string;
  muted: string;
  line: string;
  ground: string;
  font: string;
}

const TONES = 5;

/** The tone of a series or slice, for what stands in the page. */
export const toneOf = (index: number): string => `var(--tone-${(index % TONES) + 1})`;

/** Asks the browser, which alone can reckon colours that are made of others. */
export function readLook(chart: HTMLElement): ChartLook {
  const probe = document.createElement("i");
  chart.append(probe);
  const resolve = (color: string): string => {
    probe.style.color = color;
    return getComputedStyle(probe).color;
  };
  const look = {
    tones: Array.from({ length: TONES }, (_, index) => resolve(toneOf(index))),
    text: resolve("var(--vl-text)"),
    muted: resolve("var(--vl-text-muted)"),
    line: resolve("var(--vl-line)"),
    ground: resolve("var(--vl-surface)"),
    font: getComputedStyle(chart).fontFamily,
  };
  probe.remove();
  return look;
}
