/** By the name of each part of a workbook: what it holds. */
type Parts = Record<string, Uint8Array>;

const CELL_STYLES = /<(\w+:)?cellXfs\b.*?<\/\1?cellXfs>/s;
/** A cell with a whole number, which may come from a formula. */
const NUMBERS =
  /(<(?:\w+:)?c\s[^>]*(?<!\/))(>(?:<(?:\w+:)?f\b[^>]*>(?:[^<]*<\/(?:\w+:)?f>)?)?<(?:\w+:)?v>)(\d+)(?=<)/g;

/**
 * A workbook keeps the personnel number "00042" as 42, and says only in the style of its cell how it is
 * written. Makes texts of such numbers, as people see them. Answers whether there were any.
 */
export function keepLeadingZeros(parts: Parts): boolean {
  const digits = digitsByStyle(textOf(parts["xl/styles.xml"]));
  if (digits.size === 0) return false;
  for (const name of Object.keys(parts).filter((one) => one.startsWith("xl/worksheets/"))) {
    const sheet = textOf(parts[name]).replace(NUMBERS, (cell, tag: string, between, number) => {
      const length = digits.get(attribute(tag, "s") ?? "");
      // The number of a text says where the text is.
      if (!length || (attribute(tag, "t") ?? "n") !== "n") return cell;
      return `${tag.replace(/\st="n"/, "")} t="str"${between}${number.padStart(length, "0")}`;
    });
    parts[name] = new TextEncoder().encode(sheet);
  }
  return true;
}

/** How many digits numbers have at least, by the styles that say so. */
function digitsByStyle(styles: string): Map<string, number> {
  const formats = new Map(
    tagsOf("numFmt", styles).map((tag) => [
      attribute(tag, "numFmtId"),
      /^(?:\[\$-\w+\])?(0{2,})$/.exec(attribute(tag, "formatCode") ?? "")?.[1]?.length,
    ]),
  );
  const cellStyles = tagsOf("xf", CELL_STYLES.exec(styles)?.[0] ?? "");
  return new Map(
    cellStyles.flatMap((tag, place) => {
      const length = formats.get(attribute(tag, "numFmtId"));
      return length ? [[`${place}`, length] as const] : [];
    }),
  );
}

const textOf = (part?: Uint8Array) => new TextDecoder().decode(part);

const tagsOf = (name: string, xml: string) =>
  xml.match(new RegExp(`<(?:\\w+:)?${name}\\s[^>]*>`, "g")) ?? [];

const attribute = (tag: string, name: string) => new RegExp(`\\s${name}="([^"]*)"`).exec(tag)?.[1];
