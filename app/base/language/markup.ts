/**
 * Text with tags in it that is safe to show as it is: from the app's own tables, or cleaned. A plain
 * string is never taken for markup, whatever stands in it.
 */
export class Markup {
  constructor(readonly html: string) {}
}

/** What people are told: a plain text, or markup. */
export type Wording = string | Markup;

/** What the links of a markup can do, by name. The ids that a link carries are handed over. */
export type MarkupActions = Record<string, (...ids: string[]) => void>;

const ESCAPED: Record<string, string> = {
  "&": "&amp;",
  "<": "&lt;",
  ">": "&gt;",
  '"': "&quot;",
  "'": "&#39;",
};

export function escapeHtml(text: string): string {
  return text.replace(/[&<>"']/g, (sign) => ESCAPED[sign] ?? sign);
}
