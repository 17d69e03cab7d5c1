import { shallowReactive, watch } from "vue";
import { HttpClient } from "@/base/requests/http-client";
import { afterSignOut } from "@/base/session/sign-out";
import { VlTaskPoolService } from "@/base/update/vl-task-pool.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { untilScrollingRests } from "@/base/utils/until-untouched";
import { waitTogether } from "@/base/utils/wait-together";
import { CacheService } from "@/common/cache/cache.service";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { forgetKeptImages, forgetKeptImagesOfGroup, loadKeptImage } from "./kept-images";

/** One picture of the back end: the same live object for all who show it. */
export interface HeldImage {
  readonly address: string;
  /** What an image element can load, as soon as the picture is here. */
  url?: string;
  /** Why there will be no picture: the back end has none, or it could not be loaded for now. */
  problem?: "none" | "failed";
  size: number;
  holders: number;
}

/** Pictures that nobody shows are kept for later as long as all together have no more bytes. */
const MOST_BYTES = 32 * 1024 * 1024;
/** So long a picture has to be wanted: lists that are searched pass many by. */
const GLANCE = 100;
/** What is in sight for so long is looked at, also while the page moves on. */
const PASSED_BY = 1500;

/**
 * Pictures that the back end shows to signed-in people only. An image element cannot send the
 * sign-in token, so they are loaded here, once for all who show them.
 */
export class ImageInMemoryCacheService {
  private readonly http = inject(HttpClient);
  private readonly tasks = inject(VlTaskPoolService);
  private readonly serverErrors = inject(ServerErrorService);
  /** The one asked for last stands last. */
  private readonly images = new Map<string, HeldImage>();

  constructor() {
    afterSignOut(() => this.forgetAll());
    inject(CacheService).register({
      name: "images",
      turn: "files",
      clear: forgetKeptImages,
      clearForGroup: forgetKeptImagesOfGroup,
    });
    inject(VlUpdateService).onResumeOrOnline(() => this.loadFailedAgain());
  }

  /** Whoever holds a picture gives it back with `release`. */
  hold(address: string): HeldImage {
    const known = this.images.get(address);
    const image = known ?? shallowReactive<HeldImage>({ address, size: 0, holders: 0 });
    image.holders++;
    this.images.delete(address);
    this.images.set(address, image);
    if (!known || known.problem === "failed") void this.load(image);
    return image;
  }

  /** A picture that is here already, or on its way. */
  find(address: string): HeldImage | undefined {
    return this.images.get(address);
  }

  /** Answers what an image element can load. Rejects where there will be no picture. */
  arrival(image: HeldImage): Promise<string> {
    return new Promise((resolve, reject) => {
      const stop = watch(
        () => image.url ?? image.problem,
        (outcome) => {
          if (!outcome) return;
          if (image.url) resolve(image.url);
          else reject(new Error("There is no picture"));
          queueMicrotask(() => stop());
        },
        { immediate: true },
      );
    });
  }

  release(image: HeldImage): void {
    image.holders--;
    if (!this.isOfUse(image)) revoke(image);
  }

  private async load(image: HeldImage): Promise<void> {
    image.problem = undefined;
    await waitTogether(GLANCE);
    await untilScrollingRests(PASSED_BY);
    try {
      const picture = await this.tasks.runWithLowPrioWithoutSignInCheck(
        "in_memory_image_download",
        () => this.download(image),
      );
      if (!picture || !this.isOfUse(image)) return;
      image.size = picture.size;
      image.url = URL.createObjectURL(picture);
      this.makeRoom();
    } catch (error) {
      const hasNone = [403, 404].includes(this.serverErrors.getStatusCode(error) ?? 0);
      image.problem = hasNone ? "none" : "failed";
    }
  }

  /** In a list that is scrolled fast, most pictures are out of sight before it is their turn. */
  private async download({ address, holders }: HeldImage): Promise<Blob | undefined> {
    if (holders > 0) {
      return loadKeptImage(address, () => this.http.get(address, { responseType: "blob" }));
    }
    this.images.delete(address);
    return undefined;
  }

  private loadFailedAgain(): void {
    for (const image of this.images.values()) {
      if (image.problem === "failed" && image.holders > 0) void this.load(image);
    }
  }

  private makeRoom(): void {
    let bytes = 0;
    for (const image of [...this.images.values()].reverse()) {
      bytes += image.size;
      if (bytes > MOST_BYTES && image.holders === 0) this.forget(image);
    }
  }

  /** Another person may see other pictures. Those on the screen stay as long as they are there. */
  private forgetAll(): void {
    for (const image of this.images.values()) this.forget(image);
    void forgetKeptImages();
  }

  private forget(image: HeldImage): void {
    this.images.delete(image.address);
    if (!this.isOfUse(image)) revoke(image);
  }

  private isOfUse(image: HeldImage): boolean {
    return image.holders > 0 || this.images.get(image.address) === image;
  }
}

function revoke({ url }: HeldImage): void {
  if (url) URL.revokeObjectURL(url);
}
