import { toDataUrl } from "@/base/utils/data-url";
import type { DeviceFile } from "./bridge";

export function toFile({ name, dataUrl }: DeviceFile): File {
  const [head = "", data = ""] = dataUrl.split(",");
  const bytes = Uint8Array.from(atob(data), (sign) => sign.charCodeAt(0));
  return new File([bytes], name, { type: /^data:([^;]*)/.exec(head)?.[1] });
}

/**
 * The phone keeps it under its name, which somebody may have typed: it must not lead into another folder, nor hold
 * signs that memory cards refuse.
 */
export async function fromFile(file: File): Promise<DeviceFile> {
  return { name: file.name.replace(/[/\\:*?"<>|]/g, "_"), dataUrl: await toDataUrl(file) };
}
