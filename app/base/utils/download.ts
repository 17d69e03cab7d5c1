import { Config } from "@/config";
import { openDocument } from "@/device/documents";
import { wait } from "./wait";

/** Some browsers drop a file when the next one follows at once. In milliseconds. */
const PAUSE = 250;

/** Hands a file to the person: a browser puts it where it puts all that is downloaded, a phone opens it. */
export async function download(file: Blob, name: string): Promise<void> {
  if (!Config.IsBuildTargetBrowser) {
    return openDocument(new File([file], name, { type: file.type }));
  }
  const link = document.createElement("a");
  link.href = URL.createObjectURL(file);
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
  await wait(PAUSE);
}
