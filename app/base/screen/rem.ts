/** How many pixels a rem has. People may have set a larger text. */
export const pixelsOfRem = (): number =>
  parseFloat(getComputedStyle(document.documentElement).fontSize);
