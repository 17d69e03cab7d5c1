import { fromFile } from "./device-file";
import { onDevice } from "./platform-ready";

/** Shows a document in the app of the phone that can read it. With a key, it is kept for the next time. */
export async function openDocument(file: File, key?: string): Promise<void> {
  const deviceFile = await fromFile(file);
  await onDevice(({ documents }) => documents.open(deviceFile, key));
}

/** Answers no where the document has to be handed over once more. */
export async function openKeptDocument(key: string): Promise<boolean> {
  return (await onDevice(({ documents }) => documents.openKept(key))) ?? false;
}

export async function deleteKeptDocuments(): Promise<void> {
  await onDevice(({ documents }) => documents.deleteAll());
}
