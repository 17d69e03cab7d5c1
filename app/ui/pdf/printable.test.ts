/*
 * Checks what `toPrintable` makes of content before it is set: wider blanks, words cut into
 * pieces, and emoji and signs in fonts of their own. Some results are compared as plain data,
 * while others go through `renderPdf` to see that they can be set and which fonts get embedded.
 */
import { expect, test } from "vitest";
import { toPrintable } from "./printable";
import { renderPdf } from "./render-pdf";

test("narrow blanks are set wide, and pictures and layouts stay as they are", () => {
  // Taken for a text, this would be cut after every 100 characters.
  const picture = `data:${"A".repeat(300)}`;
  const layout = { hLineWidth: () => 0 };
  const content = [
    { columns: ["Besoin d’aide\u202f?", { image: picture, fit: [70, 70] }] },
    { table: { widths: ["auto"], body: [["a"], [{ text: "b\u202f!", bold: true }]] }, layout },
  ];
  expect(toPrintable(content)).toEqual([
    { columns: ["Besoin d’aide\u00a0?", { image: picture, fit: [70, 70] }] },
    { table: { widths: ["auto"], body: [["a"], [{ text: "b\u00a0!", bold: true }]] }, layout },
  ]);
});

test("an endless word and an endless text are on paper within seconds, letter by letter", async () => {
  const [word, text] = ["q".repeat(50_000), "Six words, and then once more. ".repeat(5_000)];
  const content = toPrintable([{ text: word, bold: true }, { text }]) as object[];
  // Cutting must lose no letter: the 50,000 become five parts of 10,000, each in pieces of 100. No
  // property name holds a `q` that would add to the count.
  expect(JSON.stringify(content).match(/q/g)).toHaveLength(word.length);
  expect(content[1]).toHaveProperty("stack");
  expect((await renderPdf({ content: content as never })).size).toBeGreaterThan(10_000);
});

test("emoji, arrows and ticks stand on paper, whole, with what they are made of", async () => {
  const emoji = (text: string) => ({ text, font: "Noto Emoji" });
  const sign = (text: string) => ({ text, font: "DejaVu Sans" });
  // Neighbouring emoji share one piece, and splitting leaves an empty text after one at the end.
  // `©` is excluded, and digits or `#` without a keycap mark stay ordinary text.
  expect(toPrintable(["Danke👍🏽👩🏽‍💻schön (1️⃣) 🇩🇪", "© 2026 #1"])).toEqual([
    { text: ["Danke", emoji("👍🏽👩🏽‍💻"), "schön (", emoji("1️⃣"), ") ", emoji("🇩🇪"), ""] },
    "© 2026 #1",
  ]);
  // `✔` lies in the range of the signs too, but the expression tries emoji first. It therefore
  // parts from `✓`, with an empty text between them.
  expect(toPrintable(["2 → 4 ✓✔"])).toEqual([
    { text: ["2 ", sign("→"), " 4 ", sign("✓"), "", emoji("✔"), ""] },
  ]);

  const fontsOf = async (text: string) => {
    const pdf = await renderPdf({ content: toPrintable([{ text, bold: true }]) });
    // An embedded font is named with a tag and a plus sign in front, which the match leaves out.
    return (await pdf.text()).match(/(?<=FontName \/\w+\+)[\w-]+/g);
  };
  expect(await fontsOf("Danke")).toEqual(["Roboto-Medium"]);
  expect(await fontsOf("👨‍👩‍👧‍👦".repeat(5_000))).toContain("NotoEmoji-Regular");
  expect(await fontsOf("2 → 4")).toContain("DejaVuSans");
});
