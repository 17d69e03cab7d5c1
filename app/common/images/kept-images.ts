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

export async function forgetKeptImages(): Promise<void> {
  if (!Config.IsBuildTargetBrowser && "caches" in window) await caches.delete(STORE);
}
