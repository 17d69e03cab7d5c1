import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import { inject } from "@/registry";

/** A picture that somebody has sent in a group or chat. */
export interface GalleryImageMetadata {
  galleryId: string;
  width: number;
  height: number;
  userId: string;
  uploadAt: string;
  takenAt: string;
}

export class GalleryDataService {
  private readonly http = inject(HttpClient);

  /** All pictures of a group, or those that came after one of them. */
  async findGroupGalleryMetadata(
    groupId: string,
    lastGalleryId?: string,
  ): Promise<GalleryImageMetadata[]> {
    const url = path`${BaseUrl.image}group/${groupId}/gallery/metadata`;
    const query = lastGalleryId ? `?galleryId=${encodeURIComponent(lastGalleryId)}` : "";
    const answer = this.http.get<{ imageMetadata: GalleryImageMetadata[] }>(url + query);
    return (await answer).imageMetadata;
  }
}
