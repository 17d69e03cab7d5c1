import { HttpClient } from "@/base/requests/http-client";
import { toDataUrl } from "@/base/utils/data-url";
import { inject } from "@/registry";
import { DefaultImageService } from "./default-image.service";
import { ImageUrlService } from "./image-url.service";

/** A picture as an address that holds all of it, as documents need it. */
export async function loadPictureData(address: string): Promise<string> {
  return toDataUrl(await inject(HttpClient).get<Blob>(address, { responseType: "blob" }));
}

/** The company's logo. Where there is none that a document can show, it is the app's own. */
export async function loadTenantLogo(): Promise<string> {
  const urls = inject(ImageUrlService);
  const logo = await loadPictureData(urls.tenantAppIconBig()).catch(() => "");
  return isShowable(logo) ? logo : loadPictureData(urls.tenantAppIconBig(true));
}

/** Documents know no other kinds of pictures. */
const isShowable = (picture: string) => /^data:image\/(png|jpeg)/.test(picture);

/** In a document, nothing stands in the place of a picture that it cannot show. */
export function showable(picture: string): string {
  return isShowable(picture) ? picture : inject(DefaultImageService).get1pxTransparentPng();
}
