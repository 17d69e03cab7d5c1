import type { TDocumentDefinitions } from "pdfmake/interfaces";
import { loadOnce } from "@/base/utils/load-once";
import { EMOJI_FONT } from "./printable";

/** The package and its fonts are large: they come with the first document. */
const loadPackage = loadOnce(async () => {
  const [{ default: pdfMake }, { default: fonts }] = await Promise.all([
    import("pdfmake/build/pdfmake"),
    import("pdfmake/build/vfs_fonts"),
  ]);
  pdfMake.addVirtualFileSystem(fonts);
  return pdfMake;
});

/** As large as the others, for what few documents have. */
const loadEmoji = loadOnce(async () => {
  const [pdfMake, { default: font }] = await Promise.all([
    loadPackage(),
    import("@fontsource/noto-emoji/files/noto-emoji-emoji-400-normal.woff?inline"),
  ]);
  const file = "noto-emoji.woff";
  pdfMake.addFontContainer({
    vfs: { [file]: font.slice(font.indexOf(",") + 1) },
    fonts: { [EMOJI_FONT]: { normal: file, bold: file, italics: file, bolditalics: file } },
  });
});

export async function renderPdf(definition: TDocumentDefinitions): Promise<Blob> {
  if (JSON.stringify(definition.content).includes(EMOJI_FONT)) await loadEmoji();
  return (await loadPackage()).createPdf(definition).getBlob();
}
