/*
 * Draws the land for one camera away from the main thread: each message brings a picture to draw,
 * and one bitmap goes back.
 */
import { worldSize } from "../camera";
import { makeOutlines, type Outline } from "./outlines";
import type { LandPicture } from "./own-ground";

/**
 * Made once when the worker starts and used for all pictures.
 */
const outlines = makeOutlines();

addEventListener("message", ({ data }: MessageEvent<LandPicture>) => {
  const land = drawLand(data);
  // Hands the bitmap over without copying; the worker can't use it afterwards.
  postMessage(land, { transfer: [land] });
});

/** Land and borders, with the camera in the middle. */
function drawLand({ camera, width, height, sharpness, colors }: LandPicture): ImageBitmap {
  const canvas = new OffscreenCanvas(width * sharpness, height * sharpness);
  const context = canvas.getContext("2d")!;
  const size = worldSize(camera.zoom);
  context.fillStyle = colors.land;
  context.strokeStyle = colors.border;
  // The context is scaled by `size` below, so this comes out one CSS pixel wide at any zoom.
  context.lineWidth = 1 / size;
  // East of the last meridian the world begins again.
  for (const turn of [-1, 0, 1]) {
    const left = width / 2 - (camera.x - turn) * size;
    const top = height / 2 - camera.y * size;
    if (left > width || left + size < 0) continue;
    // Replaces the transform of the turn before, so the scaling doesn't add up.
    context.setTransform(sharpness, 0, 0, sharpness, left * sharpness, top * sharpness);
    context.scale(size, size);
    const isInSight = ({ from, to }: Outline) =>
      left + to.x * size > 0 &&
      left + from.x * size < width &&
      top + to.y * size > 0 &&
      top + from.y * size < height;
    for (const { path } of outlines.filter(isInSight)) {
      context.fill(path, "evenodd");
      context.stroke(path);
    }
  }
  return canvas.transferToImageBitmap();
}
