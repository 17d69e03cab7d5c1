import { Config } from "@/config";

const STORE = "images";

/**
 * Phones keep pictures, so that a start without network shows them, too. A changed picture has another
 * address.
 */
export async function loadKeptImage(address: string, load: () => Promise<Blob>): Promise<Blob> {
  if (Config.IsBuildTargetBrowser || !("caches" in window)) return load();
  const store = await caches.open(STORE);
  const kept = await store.match(address);
  if (kept) return kept.blob();
  const image = await load();
  // Where a phone has no room left, the picture shows all the same.
  await store.put(address, new Response(image)).catch(() => undefined);
  return image;
}

/** For what a person may not see any more: all that have this in their addresses. */
export async function forgetKeptImagesOf(part: string): Promise<void> {
  if (Config.IsBuildTargetBrowser || !("caches" in window)) return;
  const store = await caches.open(STORE);
  const lost = (await store.keys()).filter(({ url }) => url.includes(part));
  await Promise.all(lost.map((request) => store.delete(request)));
}

export const forgetKeptImagesOfGroup = (groupId: string) =>
  forgetKeptImagesOf(`/group/${encodeURIComponent(groupId)}/`);

export async function forgetKeptImages(): Promise<void> {
  if (!Config.IsBuildTargetBrowser && "caches" in window) await caches.delete(STORE);
}
