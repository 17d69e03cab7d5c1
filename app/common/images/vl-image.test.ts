/*
 * Mounts VlImage over a fake memory cache whose entries the tests fill by hand. That way they
 * decide when a picture arrives or fails, and in which order, and then look at the img element
 * itself.
 */
import { expect, test, vi } from "vitest";
import { createApp, h, nextTick, reactive, shallowReactive } from "vue";
import { BaseUrl } from "@/base/requests/base-url";
import { provide } from "@/registry";
import { type HeldImage, ImageInMemoryCacheService } from "./image-in-memory-cache.service";
import VlImage from "./vl-image.vue";

const ANNA = `${BaseUrl.image}user/u3/avatar?last_modified=1`;
const TOM = `${BaseUrl.image}user/u4/avatar?last_modified=1`;

function show(src?: string) {
  const held: Record<string, HeldImage> = {};
  const release = vi.fn();
  provide(ImageInMemoryCacheService, {
    // An entry starts without url or problem, which the component shows as loading. It is
    // reactive, so setting either one later draws the element again.
    hold: (address) => (held[address] = shallowReactive({ address, size: 0, holders: 1 })),
    release,
  });
  // Changing src here acts like a parent that passes another address to the same component.
  const state = reactive({ src });
  const place = document.createElement("div");
  const app = createApp(() => h(VlImage, { src: state.src, alt: "Anna" }));
  app.mount(place);
  return { app, state, held, release, image: place.querySelector("img")! };
}

test("a late picture does not replace the one that is asked for now", async () => {
  const { state, held, release, image } = show(ANNA);
  expect(image.className).toContain("is-loading");
  state.src = TOM;
  await nextTick();
  // Tom's picture arrives first and Anna's after it, although hers was asked for earlier. The
  // element must still end with blob:tom.
  held[TOM]!.url = "blob:tom";
  held[ANNA]!.url = "blob:anna";
  await nextTick();

  expect(image.getAttribute("src")).toBe("blob:tom");
  expect(image.className).toBe("vl-image");
  // Exactly one release, for Anna's entry: Tom's is still on show and must stay held.
  expect(release.mock.calls).toEqual([[held[ANNA]]]);
});

test("without a picture the element keeps its place in a colour of its own", async () => {
  const { state, held, image } = show(ANNA);
  held[ANNA]!.problem = "none";
  await nextTick();
  const color = image.style.getPropertyValue("--vl-image-color");
  expect(color).toContain("--vlbackgroundSchemeColor");

  // An address of another host stands in the element as it is, so its failure shows only through
  // the element's own error event, which is sent by hand below.
  state.src = "https://elsewhere.example/broken.png";
  await nextTick();
  expect(image.className).toBe("vl-image");
  expect(image.getAttribute("src")).toBe(state.src);
  image.dispatchEvent(new Event("error"));
  await nextTick();
  expect(image.className).toContain("is-empty");
  expect(image.getAttribute("src")).toMatch(/^data:/);
});
