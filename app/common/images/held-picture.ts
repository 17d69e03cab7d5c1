import { type ComputedRef, computed, ref, shallowRef, watch } from "vue";
import { BaseUrl, isOwnBackEnd } from "@/base/requests/base-url";
import { inject } from "@/registry";
import { DefaultImageService } from "./default-image.service";
import { type HeldImage, ImageInMemoryCacheService } from "./image-in-memory-cache.service";

/** What an image element shows by now. */
interface ShownPicture {
  url: string;
  /** Stands in the place of a picture where there is none. */
  color?: string;
  isLoading?: boolean;
}

/** Most addresses are plain to see. */
const isOfBackEnd = (address: string) => address.startsWith(BaseUrl.image) || isOwnBackEnd(address);

/** Holds the picture of an address for as long as the component around it shows it. */
export function useHeldPicture(address: () => string | undefined): {
  picture: ComputedRef<ShownPicture>;
  noteBroken: () => void;
} {
  const cache = inject(ImageInMemoryCacheService);
  const transparent = inject(DefaultImageService).get1pxTransparentPng();

  const held = shallowRef<HeldImage>();
  const isBroken = ref(false);
  watch(
    address,
    (src, _before, onCleanup) => {
      isBroken.value = false;
      held.value = src && isOfBackEnd(src) ? cache.hold(src) : undefined;
      const image = held.value;
      if (image) onCleanup(() => cache.release(image));
    },
    { immediate: true },
  );

  const picture = computed<ShownPicture>((before) => {
    const src = address();
    const image = held.value;
    if (!src || isBroken.value || image?.problem) {
      return { url: transparent, color: colorOf(src) };
    }
    if (!image) return { url: src };
    if (image.url) return { url: image.url };
    // The one before stays, out of sight: taking it away would take time.
    return { url: before?.url ?? transparent, isLoading: true };
  });
  return { picture, noteBroken: () => (isBroken.value = true) };
}

/** One of the seven colours of the company, the same for all sizes of one picture. */
function colorOf(src = ""): string {
  const owner = src.slice(0, src.lastIndexOf("/"));
  const sum = [...owner].reduce((total, sign) => total + sign.charCodeAt(0), 0);
  const companyColor = `var(--vlbackgroundSchemeColor${1 + (sum % 7)}, var(--q-primary))`;
  return `color-mix(in srgb, ${companyColor} 55%, #7d8a91)`;
}
