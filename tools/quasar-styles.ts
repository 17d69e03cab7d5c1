import type { Plugin } from "vite";

/** Smaller ones are lines, which stay as thin as they are. */
const LEAST = 3;

/** Changes what Quasar's own styles do wherever they are used. */
export function quasarStyles(): Plugin {
  return {
    name: "quasar-styles",
    enforce: "pre",
    transform: {
      filter: { id: /quasar\/dist\/quasar\.css/ },
      handler: (code) => spinQuietly(leaveNeighboursAlone(growWithText(showFocus(code)))),
    },
  };
}

/** Firefox would show it by a thin line of dots, which counts more than that of the app. */
function showFocus(code: string): string {
  return code.replace(/button:-moz-focusring.*?}/s, "");
}

/**
 * It measures its controls in pixels. Here they grow with the text, for people who have set a larger one.
 * The widths from which a rule of "@media" holds are those of the window.
 */
function growWithText(code: string): string {
  return code.replaceAll(/@media[^{]*|([\d.]+)px/g, (found, pixels?: string) =>
    Number(pixels) >= LEAST ? `${Number(pixels) / 16}rem` : found,
  );
}

/**
 * A rule for whatever follows anything, or for the first `div` of some kind, makes the browser style a whole
 * list again when an entry comes or goes, also where the rule itself never holds.
 */
function leaveNeighboursAlone(code: string): string {
  return code
    .replaceAll("> * + *", "> :where(:not(:first-child))")
    .replaceAll("> div + div", "> div:where(:not(:first-child))")
    .replaceAll("nth-child(1 of :not(.q--avoid-card-border))", "first-child")
    .replaceAll("nth-last-child(1 of :not(.q--avoid-card-border))", "last-child");
}

/**
 * A line that changes its length has the page drawn anew sixty times a second, which stops whoever scrolls
 * while something loads. Three quarters of a circle are turned without that.
 */
function spinQuietly(code: string): string {
  return code
    .replace("animation: q-mat-dash 1.5s ease-in-out infinite", "")
    .replace("stroke-dasharray: 1, 200 /*", "stroke-dasharray: 94, 200 /*")
    .replace("animation: q-spin 2s", "animation: q-spin 0.8s");
}
