import { lookupFileInfo } from "@/common/files/file-info";

const SIGNS = String.raw`[\w@.~:/[\]!$&'()*+,;=%-]`;
const ENDINGS = "jpg|jpeg|png|gif|ico|webp|heic";
const IMAGE_ADDRESS = new RegExp(
  `^(?:https?://)?[\\w-]+\\.${SIGNS}+\\.(?:${ENDINGS}|${ENDINGS.toUpperCase()})(?:\\?${SIGNS}*)?(?:#${SIGNS}*)?$`,
);

/** The address, where the whole text is one of a picture. */
export function imageAddressIn(text: string): string | undefined {
  const address = text.trim();
  return IMAGE_ADDRESS.test(address) ? address : undefined;
}

/** The host of the picture is told neither who asks nor where. Not all let others have theirs. */
export async function loadForeignImage(address: string): Promise<File | undefined> {
  try {
    const url = /^https?:/.test(address) ? address : `https://${address}`;
    const answer = await fetch(url, { credentials: "omit", referrerPolicy: "no-referrer" });
    const { filename, mimeType } = lookupFileInfo(new URL(url).pathname.split("/").at(-1)!);
    const image = answer.ok && (await answer.blob());
    if (!image || image.size === 0 || image.type.includes("json")) return undefined;
    return new File([image], filename, { type: mimeType });
  } catch {
    return undefined;
  }
}
