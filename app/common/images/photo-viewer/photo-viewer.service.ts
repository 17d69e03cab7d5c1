import { Live } from "@/live";

/** A picture that can fill the screen. */
export interface Photo {
  /** Of the back end, of another host, or a data address. */
  address: string;
  /** A smaller one, which shows meanwhile. */
  smallAddress?: string;
  /** In pixels. Without them, the picture shows as soon as it has been measured. */
  width?: number;
  height?: number;
  uploader?: { userId: string; userDisplayName: string; profileAvatarImageUrl?: string };
  uploadDate?: string;
}

/** Shows pictures one by one on the whole screen. */
export class VlPhotoViewerService extends Live {
  shown?: { photos: readonly Photo[]; start: number };

  showSwiper(photos: readonly Photo[], start = 0): void {
    this.shown = { photos, start };
  }

  close(): void {
    this.shown = undefined;
  }
}
