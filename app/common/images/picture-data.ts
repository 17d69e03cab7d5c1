import { HttpClient } from "@/base/requests/http-client";
import { toDataUrl } from "@/base/utils/data-url";
import { inject } from "@/registry";
import { ImageUrlService } from "./image-url.service";

/** A picture as an address that holds all of it, as documents need it. */
export async function loadPictureData(address: string): Promise<string> {
  return toDataUrl(await inject(HttpClient).get<Blob>(address, { responseType: "blob" }));
}

export function loadTenantLogo(): Promise<string> {
  return loadPictureData(inject(ImageUrlService).tenantAppIconBig());
}
