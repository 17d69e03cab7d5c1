import { HttpClient } from "@/base/requests/http-client";
import { toDataUrl } from "@/base/utils/data-url";
import { inject } from "@/registry";
import { ImageUrlService } from "./image-url.service";

/** A picture as an address that holds all of it, as documents need it. */
export async function loadPictureData(address: string): Promise<string> {
  return toDataUrl(await inject(HttpClient).get<Blob>(address, { responseType: "blob" }));
}

/** The company's logo. Where there is none that a document can show, it is the app's own. */
export async function loadTenantLogo(): Promise<string> {
  const urls = inject(ImageUrlService);
  const logo = await loadPictureData(urls.tenantAppIconBig()).catch(() => "");
  const isShowable = /^data:image\/(png|jpeg)/.test(logo);
  return isShowable ? logo : loadPictureData(urls.tenantAppIconBig(true));
}
