import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { GalleryImageMetadata } from "../../app/common/groups/gallery-data.service";
import { ofWorld } from "../of-world";

interface GalleryPicture {
  groupId: string;
  metadata: GalleryImageMetadata;
  data: Buffer;
  /** Until a message has it, only its uploader sees it. */
  isHeld: boolean;
}

type NewPicture = Omit<GalleryPicture, "metadata" | "isHeld"> &
  Pick<GalleryImageMetadata, "userId" | "width" | "height">;

const PHOTOS = join(import.meta.dirname, "photos");

export const galleriesOf = ofWorld(() => new Galleries());

/** The pictures that people have sent in groups and chats, oldest first. */
class Galleries {
  private all: GalleryPicture[] = [];
  private count = 0;

  of(groupId: string): GalleryImageMetadata[] {
    const ofGroup = this.all.filter((one) => one.groupId === groupId && one.isHeld);
    return ofGroup.map(({ metadata }) => metadata);
  }

  find(groupId: string, galleryId: string, userId: string): Buffer | undefined {
    const found = this.all.find(
      (one) => one.groupId === groupId && one.metadata.galleryId === galleryId,
    );
    return found?.isHeld || found?.metadata.userId === userId ? found.data : undefined;
  }

  add({ groupId, data, ...picture }: NewPicture, time = Date.now()): GalleryImageMetadata {
    const uploadAt = new Date(time).toISOString();
    const galleryId = `p${++this.count}`;
    const metadata = { ...picture, galleryId, uploadAt, takenAt: uploadAt };
    this.all.push({ groupId, metadata, data, isHeld: false });
    return metadata;
  }

  /** One of those that the company has from the beginning. */
  addFirst(name: string, groupId: string, userId: string, time: number): GalleryImageMetadata {
    const data = readFileSync(join(PHOTOS, `${name}.svg`));
    const [, width, height] = /viewBox="0 0 (\d+) (\d+)"/.exec(data.toString())!;
    const size = { width: Number(width), height: Number(height) };
    return this.add({ groupId, userId, data, ...size }, time);
  }

  /** Answers the id of the copy. */
  copy(galleryId: string, groupId: string): string {
    const found = this.all.find(({ metadata }) => metadata.galleryId === galleryId);
    return found ? this.add({ ...found.metadata, data: found.data, groupId }).galleryId : galleryId;
  }

  /** For those of a message. Whoever asks for what is newer than the last picture gets them, too. */
  hold(galleryIds: readonly string[]): void {
    const added = this.all.filter(
      ({ metadata, isHeld }) => !isHeld && galleryIds.includes(metadata.galleryId),
    );
    if (added.length === 0) return;
    for (const picture of added) picture.isHeld = true;
    this.all = [...this.all.filter((picture) => !added.includes(picture)), ...added];
  }

  /** They go with their message. */
  remove(galleryIds: readonly string[]): void {
    this.all = this.all.filter(({ metadata }) => !galleryIds.includes(metadata.galleryId));
  }
}
