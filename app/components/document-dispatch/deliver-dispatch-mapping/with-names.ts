import { escapeHtml, Markup } from "@/base/language/markup";

/** So many names are read; of more, the last one says where it ends. */
const MOST_NAMES = 20;

/** A text with the names of the documents that it speaks of below it. */
export function withNames(text: string, documentNames: readonly string[]): Markup {
  const names = documentNames.map(escapeHtml);
  const shown =
    names.length > MOST_NAMES ? [...names.slice(0, MOST_NAMES), "...", names.at(-1)] : names;
  return new Markup(`${escapeHtml(text)}<br><br>${shown.join("<br>")}`);
}
