import { toDataUrl } from "@/base/utils/data-url";
import { onDevice } from "./platform-ready";

/** Shows a document in the app of the phone that can read it. */
export async function openDocument(file: File): Promise<void> {
  const dataUrl = await toDataUrl(file);
  await onDevice(({ documents }) => documents.open({ name: file.name, dataUrl }));
}
