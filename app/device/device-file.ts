import type { DeviceFile } from "./bridge";

export function toFile({ name, dataUrl }: DeviceFile): File {
  const [head = "", data = ""] = dataUrl.split(",");
  const bytes = Uint8Array.from(atob(data), (sign) => sign.charCodeAt(0));
  return new File([bytes], name, { type: /^data:([^;]*)/.exec(head)?.[1] });
}
