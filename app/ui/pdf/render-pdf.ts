import type { TDocumentDefinitions } from "pdfmake/interfaces";

let loading: Promise<typeof import("pdfmake/build/pdfmake")> | undefined;

/** The package and its fonts are large: they come with the first document. */
export async function renderPdf(definition: TDocumentDefinitions): Promise<Blob> {
  loading ??= load();
  loading.catch(() => (loading = undefined));
  return (await loading).createPdf(definition).getBlob();
}

async function load() {
  const [{ default: pdfMake }, { default: fonts }] = await Promise.all([
    import("pdfmake/build/pdfmake"),
    import("pdfmake/build/vfs_fonts"),
  ]);
  pdfMake.addVirtualFileSystem(fonts);
  return pdfMake;
}
