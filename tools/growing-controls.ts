import type { Plugin } from "vite";

/** Smaller ones are lines, which stay as thin as they are. */
const LEAST = 3;

/**
 * Quasar measures its controls in pixels. Here they grow with the text, for people who have set a
 * larger one.
 */
export function growingControls(): Plugin {
  return {
    name: "growing-controls",
    enforce: "pre",
    transform: {
      filter: { id: /quasar\/dist\/quasar\.css/ },
      // The widths from which a rule of "@media" holds are those of the window.
      handler: (code) =>
        code.replaceAll(/@media[^{]*|([\d.]+)px/g, (found, pixels?: string) =>
          Number(pixels) >= LEAST ? `${Number(pixels) / 16}rem` : found,
        ),
    },
  };
}
