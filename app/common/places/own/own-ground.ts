import { appEvents } from "@/base/events/app-events";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { type Camera, type Point, project, worldSize } from "../camera";
import type { MapGround } from "../map-service";
import { towns } from "./towns";

/** Drawn around what is in sight, in pixels, so that a moving map has ground to show. */
const MARGIN = 300;
/** Somebody who moves the map gets the picture that is there; it is drawn anew when he pauses. */
const PAUSE = 120;

/** What is to be drawn of the world, in pixels of the page. */
export interface LandPicture {
  camera: Camera;
  width: number;
  height: number;
  sharpness: number;
  colors: { land: string; border: string };
}

/**
 * Land, water, borders and larger towns on a canvas. The outlines are drawn beside the page, which would
 * stand still meanwhile.
 */
export class OwnGround implements MapGround {
  private readonly worker = new Worker(new URL("./land.worker.ts", import.meta.url), {
    type: "module",
  });
  private readonly canvas = document.createElement("canvas");
  private readonly context = this.canvas.getContext("2d")!;
  private camera?: Camera;
  /** What the canvas shows. */
  private drawn?: LandPicture;
  private asked?: LandPicture;
  /** Something has changed since. */
  private isOutdated = false;
  private timer?: ReturnType<typeof setTimeout>;
  private readonly stopListening = appEvents.on("tenant:dark-mode-changed", () => this.draw());
  private readonly resizing = new ResizeObserver(() => this.draw());

  constructor(private readonly element: HTMLElement) {
    this.canvas.style.cssText = `position: absolute; inset: -${MARGIN}px; will-change: transform`;
    element.append(this.canvas);
    this.resizing.observe(element);
    this.worker.onmessage = ({ data }: MessageEvent<ImageBitmap>) => this.take(data);
    this.worker.onerror = () => vlRemoteLogger.error("OwnGround: The land cannot be drawn");
  }

  show(camera: Camera): void {
    this.camera = camera;
    clearTimeout(this.timer);
    if (this.place()) this.timer = setTimeout(() => this.draw(), PAUSE);
    else this.draw();
  }

  end(): void {
    clearTimeout(this.timer);
    this.stopListening();
    this.resizing.disconnect();
    this.worker.terminate();
    this.canvas.remove();
  }

  /** Moves the picture that is there to where the camera looks. Answers whether it still reaches. */
  private place(): boolean {
    if (!this.drawn || !this.camera) return false;
    const { x, y, zoom } = this.drawn.camera;
    const scale = 2 ** (this.camera.zoom - zoom);
    const size = worldSize(this.camera.zoom);
    const [right, down] = [(x - this.camera.x) * size, (y - this.camera.y) * size];
    this.canvas.style.transform = `translate(${right}px, ${down}px) scale(${scale})`;
    return Math.max(Math.abs(right), Math.abs(down)) <= MARGIN && scale >= 0.5;
  }

  /** One picture at a time: whoever moves on meanwhile gets the next one after it. */
  private draw(): void {
    const { camera } = this;
    this.isOutdated = Boolean(this.asked);
    if (!camera || this.asked) return;
    const styles = getComputedStyle(this.canvas);
    const color = (name: string) => styles.getPropertyValue(`--vl-map-${name}`);
    this.asked = {
      camera,
      width: this.element.clientWidth + 2 * MARGIN,
      height: this.element.clientHeight + 2 * MARGIN,
      sharpness: Math.min(2, devicePixelRatio),
      colors: { land: color("land"), border: color("border") },
    };
    this.worker.postMessage(this.asked);
  }

  private take(land: ImageBitmap): void {
    const { canvas, context } = this;
    const picture = this.asked!;
    const { width, height, sharpness } = picture;
    Object.assign(canvas, { width: land.width, height: land.height });
    Object.assign(canvas.style, { width: `${width}px`, height: `${height}px` });
    context.drawImage(land, 0, 0);
    land.close();
    context.scale(sharpness, sharpness);
    this.nameTowns(picture);

    this.drawn = picture;
    this.asked = undefined;
    if (!this.place() || this.isOutdated) this.draw();
  }

  /** The larger ones first: of two names that would cross, the second is left out. */
  private nameTowns({ camera, width, height }: LandPicture): void {
    const { context } = this;
    const styles = getComputedStyle(this.canvas);
    context.fillStyle = styles.getPropertyValue("--vl-map-text");
    context.font = `500 13px ${styles.fontFamily}`;
    const size = worldSize(camera.zoom);
    const named: Point[] = [];
    for (const town of towns.toSorted((one, other) => one.zoom - other.zoom)) {
      if (town.zoom > camera.zoom) break;
      const point = project(town);
      const x = width / 2 + (point.x - camera.x) * size;
      const y = height / 2 + (point.y - camera.y) * size;
      if (named.some((other) => Math.abs(other.x - x) < 110 && Math.abs(other.y - y) < 18))
        continue;
      named.push({ x, y });
      context.fillRect(x - 2, y - 2, 4, 4);
      context.fillText(town.name, x + 6, y + 4);
    }
  }
}
