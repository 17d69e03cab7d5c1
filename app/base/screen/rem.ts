let pixels: number | undefined;
addEventListener("resize", () => (pixels = undefined));

/** How many pixels a rem has. People may have set a larger text. To ask makes the browser style the whole page. */
export const pixelsOfRem = (): number =>
  (pixels ??= parseFloat(getComputedStyle(document.documentElement).fontSize));
