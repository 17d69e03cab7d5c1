import { isVNode, type ReactiveEffect, type VNode } from "vue";
import { untilDrawn } from "@/base/utils/until-drawn";

/**
 * A screen that is kept for the next visit is not drawn meanwhile, whatever changes in the app: that would
 * stop whoever scrolls through another one. Its controllers go on.
 */
export async function restOutOfSight(screen: VNode): Promise<void> {
  // What it has put elsewhere in the page goes with it.
  await untilDrawn();
  if (screen.component?.isDeactivated) forEachDrawing(screen, (drawing) => drawing.pause());
}

/** Draws what has changed meanwhile. */
export function drawAgain(screen: VNode): void {
  forEachDrawing(screen, (drawing) => drawing.resume());
}

function forEachDrawing(node: VNode, change: (drawing: ReactiveEffect) => void): void {
  if (node.component) {
    change(node.component.effect);
    forEachDrawing(node.component.subTree, change);
  } else if (Array.isArray(node.children)) {
    for (const child of node.children) if (isVNode(child)) forEachDrawing(child, change);
  }
}
