import { parseHtml } from "@/base/utils/parse-html";

/** Short texts hold no tables: what stood in a row becomes a line. */
export function withoutTables(html: string): string {
  if (!/<table\b/i.test(html)) return html;
  const body = parseHtml(html);
  for (const table of body.querySelectorAll("table")) {
    // One in a cell of another has become a part of its line.
    if (!body.contains(table)) continue;
    const block = table.closest("figure") ?? table;
    const parts = [table.caption, ...table.rows, block.querySelector("figcaption")];
    const lines = parts
      .filter((part) => part !== null)
      .map((part) => {
        const line = document.createElement("p");
        line.textContent = wordsOf(part);
        return line;
      });
    block.replaceWith(...lines);
  }
  return body.innerHTML;
}

/** Cells, and the lines in them, stand beside each other. */
function wordsOf(part: Element): string {
  for (const end of part.querySelectorAll("br, li, p, td, th")) end.after(" ");
  return part.textContent.replace(/\s+/g, " ").trim();
}
