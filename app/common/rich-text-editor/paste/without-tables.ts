import { parseHtml } from "@/base/utils/parse-html";

/** Short texts hold no tables: what stood in a row becomes a line. */
export function withoutTables(html: string): string {
  if (!/<table\b/i.test(html)) return html;
  const body = parseHtml(html);
  for (const table of body.querySelectorAll("table")) {
    // One in a cell of another has become a part of its line.
    if (!body.contains(table)) continue;
    const lines = [...table.rows].map((row) => {
      const line = document.createElement("p");
      line.textContent = [...row.cells].map((cell) => cell.textContent.trim()).join(" ");
      return line;
    });
    (table.closest("figure") ?? table).replaceWith(...lines);
  }
  return body.innerHTML;
}
