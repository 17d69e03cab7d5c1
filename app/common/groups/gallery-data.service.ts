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

  /** All pictures of a group. */
  async findGroupGalleryMetadata(groupId: string): Promise<GalleryImageMetadata[]> {
    const url = path`${BaseUrl.image}group/${groupId}/gallery/metadata`;
    const answer = this.http.get<{ imageMetadata: GalleryImageMetadata[] }>(url);
    return (await answer).imageMetadata;
  }
}
