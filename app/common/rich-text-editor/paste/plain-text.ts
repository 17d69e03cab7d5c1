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
  if (!/<\/p><p>|<br>/.test(html)) return html;
  // Without a sign in them, readers would see neither empty lines nor how far others are moved in.
  return `<p>${html}</p>`.replace(/(<p>|<br>)(?:\s|(?=<\/p><p>))/g, "$1&nbsp;");
}
