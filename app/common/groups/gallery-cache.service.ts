import { appEvents } from "@/base/events/app-events";
import { LiveRecords } from "@/base/records/live-records";
import type { LoadingState } from "@/base/records/shared-load";
import { SharedLoads } from "@/base/records/shared-loads";
import { plain } from "@/base/storage/stored-entry";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { inOrder } from "@/base/utils/in-order";
import { CacheService } from "@/common/cache/cache.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { GalleryDataService, type GalleryImageMetadata } from "./gallery-data.service";

/** A picture of a group under its one id, by which the cache finds it. */
export interface GalleryItem extends GalleryImageMetadata {
  id: string;
  groupId: string;
}

/** The pictures that were sent in the groups that have been open: who, when, and how large, not the files. */
export class GalleryCacheService {
  private readonly data = inject(GalleryDataService);
  private readonly users = inject(UserCacheService);
  private readonly pictures = new LiveRecords<GalleryItem>("cachedGalleryMap");
  private readonly loads = new SharedLoads((groupId) => this.load(groupId));
  /** The groups whose whole list has come since the app was opened: only what is newer is asked for. */
  private readonly complete = new Set<string>();

  constructor() {
    inject(VlUpdateService).onSignInAndSignOut(
      () => this.clear(),
      () => this.clear(),
    );
    appEvents.on("group:clearcache", ({ groupId }) => this.forgetGroup(groupId));
    inject(CacheService).register({
      name: "gallery",
      turn: "documents",
      clear: () => this.clear(),
      clearForGroup: (groupId) => {
        this.forgetGroup(groupId);
        return this.refreshGallery(groupId);
      },
    });
  }

  /** The oldest first. */
  getImagesOfGroup(groupId: string): GalleryItem[] {
    const { all } = this.pictures;
    // Pictures come and go, but never change: of thousands, plain ones are read much faster.
    const plainPictures = plain(all);
    return Object.keys(all)
      .map((id) => plainPictures[id]!)
      .filter((picture) => picture.groupId === groupId)
      .sort((one, other) => inOrder(one.uploadAt, other.uploadAt));
  }

  /** What a screen says of a group's pictures. */
  loadingStateOf(groupId: string): LoadingState {
    return this.loads.of(groupId).state(this.getImagesOfGroup(groupId).length === 0);
  }

  /** Asks for the pictures that have come since the last time. Where others may be missing, all are asked for. */
  async refreshGallery(groupId: string, isIncomplete = false): Promise<void> {
    if (isIncomplete) this.complete.delete(groupId);
    await this.loads.of(groupId).runAgain();
  }

  /** Nobody says which pictures went while the live line led elsewhere: the next refresh asks for all. */
  expectGap(groupId: string): void {
    this.complete.delete(groupId);
  }

  /** For one that was taken out of its message, or went with it. */
  removeImage(galleryId: string): void {
    this.pictures.remove(galleryId);
  }

  private clear(): void {
    this.pictures.clear();
    this.complete.clear();
    this.loads.drop();
  }

  private forgetGroup(groupId: string): void {
    this.loads.drop(groupId);
    this.complete.delete(groupId);
    this.pictures.merge([], this.pictures.ask(), this.idsOfGroup(groupId));
  }

  private async load(groupId: string): Promise<() => void> {
    const asked = this.pictures.ask();
    const last = this.complete.has(groupId) ? this.idsOfGroup(groupId).at(-1) : undefined;
    const images = await inject(ServerErrorService).logged(
      "GalleryCacheService: Error finding gallery metadata",
      this.data.findGroupGalleryMetadata(groupId, last),
    );
    return () => {
      const present = images.map((image) => ({ ...image, id: image.galleryId, groupId }));
      this.pictures.merge(present, asked, last ? [] : this.idsOfGroup(groupId));
      if (!last) this.complete.add(groupId);
      // The viewer names them.
      for (const userId of new Set(images.map((image) => image.userId))) {
        void this.users.getUser(userId);
      }
    };
  }

  private idsOfGroup(groupId: string): string[] {
    return this.getImagesOfGroup(groupId).map(({ id }) => id);
  }
}
