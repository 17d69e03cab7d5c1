const SEPARATORS = [";", "\t", ","];

/** The cells of a table that is written as text. Throws where a quotation has no end: rows would be lost. */
export function parseCsv(file: string): string[][] {
  // Some programs write a line for Excel before the first one.
  const [told = "", named] = file.match(/^sep=([;,\t])\r?\n/i) ?? [];
  const text = file.slice(told.length);
  const separator = named ?? separatorOf(text);
  const cellEnd = new RegExp(`[${separator}\r\n]`, "g");
  const rows: string[][] = [[]];
  let at = 0;

  function readQuoted(): string {
    let cell = "";
    do {
      const end = text.indexOf('"', at + 1);
      if (end < 0) throw new Error("A quotation has no end");
      cell += text.slice(at + 1, end);
      // A doubled sign stands for itself.
      if (text[end + 1] === '"') cell += '"';
      at = end + 1;
    } while (text[at] === '"');
    return cell;
  }

  while (at <= text.length) {
    const quoted = text[at] === '"' ? readQuoted() : "";
    cellEnd.lastIndex = at;
    const end = cellEnd.exec(text)?.index ?? text.length;
    rows.at(-1)!.push(cellOf(quoted + text.slice(at, end)));
    if (text[end] !== separator && end < text.length) rows.push([]);
    at = end + (text.startsWith("\r\n", end) ? 2 : 1);
  }
  return rows;
}

/** Programs put an apostrophe before a text that would else run as a formula. */
function cellOf(text: string): string {
  return text.trim().replace(/^'(?=[=+\-@])/, "");
}

/** The sign that stands most often between the names of the columns. */
function separatorOf(text: string): string {
  const [names = ""] = text.replace(/"[^"]*"/g, "").match(/^.*\S.*/m) ?? [];
  const count = (sign: string) => names.split(sign).length;
  return SEPARATORS.reduce((best, sign) => (count(sign) > count(best) ? sign : best));
}
