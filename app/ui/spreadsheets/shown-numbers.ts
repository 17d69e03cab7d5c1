/** By the name of each part of a workbook: what it holds. */
type Parts = Record<string, Uint8Array>;
type Write = (number: string) => string;

const CELL_STYLES = /<(\w+:)?cellXfs\b.*?<\/\1?cellXfs>/s;
/** A cell with a number, which may come from a formula. */
const NUMBERS =
  /(<(?:\w+:)?c\s[^>]*(?<!\/))(>(?:<(?:\w+:)?f\b[^>]*>(?:[^<]*<\/(?:\w+:)?f>)?)?<(?:\w+:)?v>)([^<]+)(?=<)/g;
/** Workbooks don't describe these: every program knows them by their numbers. */
const KNOWN_FORMATS = [
  ["9", "0%"],
  ["10", "0.00%"],
  ["22", "m/d/yy h:mm"],
] as const;

/** In a format: what is written as it stands, or says how elsewhere in the world. */
const PLAIN_PARTS = /&quot;.*?&quot;|\\.|\[.*?\]/g;
/** The days of workbooks count from one of these. */
const FIRST_DAYS = { usual: Date.UTC(1899, 11, 30), ofOldMacs: Date.UTC(1904, 0, 1) };

/**
 * A workbook keeps the personnel number "00042" as 42 and "80%" as 0.8, and says only in the style of the
 * cell how it is shown. Makes texts of such numbers, as people see them, and of days with a time, as in
 * "2026-05-04 14:30". Answers whether it has any.
 */
export function takeNumbersAsShown(parts: Parts): boolean {
  const isOfOldMac = /\sdate1904="(1|true)"/.test(textOf(parts["xl/workbook.xml"]));
  const firstDay = isOfOldMac ? FIRST_DAYS.ofOldMacs : FIRST_DAYS.usual;
  const styles = writersByStyle(textOf(parts["xl/styles.xml"]), firstDay);
  if (styles.size === 0) return false;
  for (const name of Object.keys(parts).filter((one) => one.startsWith("xl/worksheets/"))) {
    const sheet = textOf(parts[name]).replace(NUMBERS, (cell, tag: string, between, number) => {
      const write = styles.get(attribute(tag, "s") ?? "");
      // The number of a text says where the text is.
      if (!write || (attribute(tag, "t") ?? "n") !== "n") return cell;
      return `${tag.replace(/\st="n"/, "")} t="str"${between}${write(number)}`;
    });
    parts[name] = new TextEncoder().encode(sheet);
  }
  return true;
}

function writersByStyle(styles: string, firstDay: number): Map<string, Write> {
  const described = tagsOf("numFmt", styles).map(
    (tag) => [attribute(tag, "numFmtId"), attribute(tag, "formatCode") ?? ""] as const,
  );
  const formats = new Map<string | undefined, string>([...KNOWN_FORMATS, ...described]);
  const cellStyles = tagsOf("xf", CELL_STYLES.exec(styles)?.[0] ?? "");
  return new Map(
    cellStyles.flatMap((tag, place) => {
      const write = writerFor(formats.get(attribute(tag, "numFmtId")) ?? "", firstDay);
      return write ? [[`${place}`, write] as const] : [];
    }),
  );
}

/** Nothing for the many formats that add no more than a sign or a colour. */
function writerFor(format: string, firstDay: number): Write | undefined {
  const [, zeros] = /^(?:\[\$-\w+\])?(0{2,})$/.exec(format) ?? [];
  if (zeros)
    return (number) => (/^\d+$/.test(number) ? number.padStart(zeros.length, "0") : number);
  const [percent, decimals = ""] = /^0(?:\.(0+))?%$/.exec(format) ?? [];
  if (percent) return (number) => `${(Number(number) * 100).toFixed(decimals.length)}%`;
  const signs = format.replace(PLAIN_PARTS, "");
  if (!/[dy]/i.test(signs) || !/h/i.test(signs)) return undefined;
  const length = /s/i.test(signs) ? "2026-05-04T14:30:00".length : "2026-05-04T14:30".length;
  return (days) => {
    const seconds = Math.round(Number(days) * 24 * 60 * 60);
    const moment = new Date(firstDay + seconds * 1000);
    // Excel fills a cell with "#" where a number is no day.
    if (Number.isNaN(moment.getTime())) return days;
    return moment.toISOString().slice(0, length).replace("T", " ");
  };
}

const textOf = (part?: Uint8Array) => new TextDecoder().decode(part);

const tagsOf = (name: string, xml: string) =>
  xml.match(new RegExp(`<(?:\\w+:)?${name}\\s[^>]*>`, "g")) ?? [];

const attribute = (tag: string, name: string) => new RegExp(`\\s${name}="([^"]*)"`).exec(tag)?.[1];
