/*
 * Turns a pdfmake definition into a PDF blob. The two extra fonts join the package only if the
 * content names them, and this must be done before the document is created.
 */
import type { TDocumentDefinitions } from "pdfmake/interfaces";
import { loadOnce } from "@/base/utils/load-once";
import { EMOJI_FONT, SIGN_FONT } from "./printable";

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
const OTHER_FONTS = {
  [EMOJI_FONT]: () =>
    import("@fontsource/noto-emoji/files/noto-emoji-emoji-400-normal.woff?inline"),
  [SIGN_FONT]: () =>
    import("@fontsource/dejavu-sans/files/dejavu-sans-latin-400-normal.woff?inline"),
};

const addFonts = Object.entries(OTHER_FONTS).map(([name, load]) => ({
  name,
  add: loadOnce(async () => {
    const [pdfMake, { default: font }] = await Promise.all([loadPackage(), load()]);
    const file = `${name}.woff`;
    // An inline import gives a data URL, and pdfmake wants just the base64 text after its comma.
    // The one file stands for all four styles, so bold or italic text in this font finds one too.
    pdfMake.addFontContainer({
      vfs: { [file]: font.slice(font.indexOf(",") + 1) },
      fonts: { [name]: { normal: file, bold: file, italics: file, bolditalics: file } },
    });
  }),
}));

export async function renderPdf(definition: TDocumentDefinitions): Promise<Blob> {
  const content = JSON.stringify(definition.content);
  // A font counts as used when its quoted name occurs in the serialized content, so it has to be
  // named there.
  await Promise.all(addFonts.map(({ name, add }) => content.includes(`"${name}"`) && add()));
  return (await loadPackage()).createPdf(definition).getBlob();
}
