import type { TDocumentDefinitions } from "pdfmake/interfaces";
import { loadOnce } from "@/base/utils/load-once";

/** The package and its fonts are large: they come with the first document. */
const loadPackage = loadOnce(async () => {
  const [{ default: pdfMake }, { default: fonts }] = await Promise.all([
    import("pdfmake/build/pdfmake"),
    import("pdfmake/build/vfs_fonts"),
  ]);
  pdfMake.addVirtualFileSystem(fonts);
  return pdfMake;
});

export async function renderPdf(definition: TDocumentDefinitions): Promise<Blob> {
  return (await loadPackage()).createPdf(definition).getBlob();
}
