import { isTooDeep } from "./is-too-deep";

/** Reads a text without loading or running anything in it. */
export function parseHtml(html: string): HTMLElement {
  return new DOMParser().parseFromString(shallow(html), "text/html").body;
}

/** The text as it is or, where too many tags stand in each other, its bare words: to be shown, never stored. */
export function shallow(html: string): string {
  if (!isTooDeep(html)) return html;
  return html.replace(/(?:<[^<>]*>)+/g, " ").replaceAll("<", "&lt;");
}
