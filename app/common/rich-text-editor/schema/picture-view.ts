/*
 * Shows a picture node as an img that is updated in place. Each draw brings the attributes in
 * line, then sets a changed address directly or, for the back end, loads it through a cache. What
 * the cache hands out is held until the next such load or the end of the view.
 */
import type { NodeViewRenderer } from "@tiptap/core";
import { isOwnBackEnd } from "@/base/requests/base-url";
import {
  type HeldImage,
  ImageInMemoryCacheService,
} from "@/common/images/image-in-memory-cache.service";
import { inject } from "@/registry";
import { writeAttributes } from "../text/stored-attributes";

/**
 * Pictures of the back end are loaded as everywhere in the app: their addresses in the text carry nobody's
 * rights, also when they are copied.
 */
export const showPicture: NodeViewRenderer = ({ node, editor, getPos }) => {
  const cache = inject(ImageInMemoryCacheService);
  const image = document.createElement("img");
  // Only what is selected can be dragged.
  image.addEventListener("mousedown", ({ shiftKey }) => {
    if (!shiftKey) editor.commands.setNodeSelection(getPos()!);
  });
  let held: HeldImage | undefined;

  function release(): void {
    if (held) cache.release(held);
    held = undefined;
  }

  async function load(address: string): Promise<void> {
    release();
    held = cache.hold(address);
    // If another load or a release comes during the wait, held is no longer this one and the late
    // url is dropped. A failed load gives an empty src.
    const loading = held;
    const url = await cache.arrival(loading).catch(() => "");
    if (held === loading) image.src = url;
  }

  function draw(attributes: Record<string, string>): void {
    // Walks a copy, since removing from the live list would skip entries. The src is left to the
    // code below, as it may differ from the stored address.
    for (const { name } of [...image.attributes]) {
      if (name !== "src" && !(name in attributes)) image.removeAttribute(name);
    }
    for (const [name, value] of Object.entries(attributes)) {
      if (name !== "src") image.setAttribute(name, value);
    }
    const { src = "" } = attributes;
    if (src === shown) return;
    shown = src;
    if (isOwnBackEnd(src)) void load(src);
    else image.src = src;
  }
  // Must be declared before the first draw, which reads it. Undefined differs from every src, even
  // an empty one.
  let shown: string | undefined;
  draw(writeAttributes(node));

  return {
    dom: image,
    update(next) {
      if (next.type !== node.type) return false;
      draw(writeAttributes(next));
      return true;
    },
    destroy: release,
  };
};
