import { appEvents } from "@/base/events/app-events";
import { keepWayBack, onPageChange } from "@/base/router/app-router";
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
  /** Called as soon as the person has it before him. */
  onSeen?: () => void;
}

/** Shows pictures one by one on the whole screen. */
export class PhotoViewerService extends Live {
  shown?: { photos: readonly Photo[]; start: number };

  constructor() {
    super();
    // A notification or the back button leads elsewhere: a picture must not cover that.
    onPageChange(() => this.close());
    appEvents.on("close-all-modals", () => this.close());
  }

  showSwiper(photos: readonly Photo[], start = 0): void {
    this.shown = { photos, start };
    keepWayBack();
  }

  close(): void {
    this.shown = undefined;
  }
}
