import type { AtRule, Plugin } from "postcss";

/**
 * Who has set a larger text in the browser gets the screens of a narrower window, as with its zoom: the
 * widths of "@media" and "@container", written in pixels, hold for text of 16 pixels.
 */
export function widthsWithText(): Plugin {
  const follow = (rule: AtRule) => {
    const params = rule.params.replace(/([\d.]+)px/g, (_, px: string) => `${Number(px) / 16}rem`);
    if (params !== rule.params) rule.params = params;
  };
  return { postcssPlugin: "widths-with-text", AtRule: { media: follow, container: follow } };
}
