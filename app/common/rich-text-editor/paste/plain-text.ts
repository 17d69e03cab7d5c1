/** Pasted plain text with its lines and blanks. What looks like tags stays text. */
export function plainTextToHtml(text: string): string {
  const html = text
    .replace(/&/g, "&amp;")
    .replace(/</g, "&lt;")
    .replace(/>/g, "&gt;")
    .replace(/\r?\n\r?\n/g, "</p><p>")
    .replace(/\r?\n/g, "<br>")
    .replace(/^\s/, "&nbsp;")
    .replace(/\s$/, "&nbsp;")
    .replace(/\s\s/g, " &nbsp;");
  return /<\/p><p>|<br>/.test(html) ? `<p>${html}</p>` : html;
}
