import { appEvents } from "@/base/events/app-events";
import { type Camera, type Point, project, worldSize } from "../camera";
import type { MapGround } from "../map-service";
import { makeOutlines, type Outline } from "./outlines";
import { towns } from "./towns";

/** Drawn around what is in sight, in pixels, so that a moving map has ground to show. */
const MARGIN = 300;
/** Somebody who moves the map gets the picture that is there; it is drawn anew when he pauses. */
const PAUSE = 120;

let outlines: Outline[] | undefined;

/** Land, water, borders and larger towns on a canvas. */
export class OwnGround implements MapGround {
  private readonly canvas = document.createElement("canvas");
  private readonly context = this.canvas.getContext("2d")!;
  private camera?: Camera;
  /** Of the picture that is there. */
  private drawn?: Camera;
  private timer?: ReturnType<typeof setTimeout>;
  private readonly stopListening = appEvents.on("tenant:dark-mode-changed", () => this.draw());
  private readonly resizing = new ResizeObserver(() => this.draw());

  constructor(private readonly element: HTMLElement) {
    this.canvas.style.cssText = `position: absolute; inset: -${MARGIN}px; will-change: transform`;
    element.append(this.canvas);
    this.resizing.observe(element);
  }

  show(camera: Camera): void {
    this.camera = camera;
    clearTimeout(this.timer);
    if (!this.drawn) return this.draw();
    const { x, y, zoom } = this.drawn;
    const scale = 2 ** (camera.zoom - zoom);
    const size = worldSize(camera.zoom);
    const [right, down] = [(x - camera.x) * size, (y - camera.y) * size];
    this.canvas.style.transform = `translate(${right}px, ${down}px) scale(${scale})`;
    const hasRunOut = Math.max(Math.abs(right), Math.abs(down)) > MARGIN || scale < 0.5;
    if (hasRunOut) this.draw();
    else this.timer = setTimeout(() => this.draw(), PAUSE);
  }

  end(): void {
    clearTimeout(this.timer);
    this.stopListening();
    this.resizing.disconnect();
    this.canvas.remove();
  }

  private draw(): void {
    if (!this.camera) return;
    const { canvas, context, camera } = this;
    const width = this.element.clientWidth + 2 * MARGIN;
    const height = this.element.clientHeight + 2 * MARGIN;
    const sharpness = Math.min(2, devicePixelRatio);
    Object.assign(canvas, { width: width * sharpness, height: height * sharpness });
    Object.assign(canvas.style, { width: `${width}px`, height: `${height}px`, transform: "" });
    this.drawn = camera;

    const size = worldSize(camera.zoom);
    const styles = getComputedStyle(canvas);
    const color = (name: string) => styles.getPropertyValue(`--vl-map-${name}`);
    context.fillStyle = color("land");
    context.strokeStyle = color("border");
    context.lineWidth = 1 / size;
    outlines ??= makeOutlines();
    // East of the last meridian the world begins again.
    for (const turn of [-1, 0, 1]) {
      const left = width / 2 - (camera.x - turn) * size;
      const top = height / 2 - camera.y * size;
      if (left > width || left + size < 0) continue;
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

    context.setTransform(sharpness, 0, 0, sharpness, 0, 0);
    context.fillStyle = color("text");
    context.font = `500 13px ${styles.fontFamily}`;
    this.nameTowns((point) => ({
      x: width / 2 + (point.x - camera.x) * size,
      y: height / 2 + (point.y - camera.y) * size,
    }));
  }

  /** The larger ones first: of two names that would cross, the second is left out. */
  private nameTowns(place: (point: Point) => Point): void {
    const named: Point[] = [];
    for (const town of towns.toSorted((one, other) => one.zoom - other.zoom)) {
      if (town.zoom > this.drawn!.zoom) break;
      const { x, y } = place(project(town));
      if (named.some((other) => Math.abs(other.x - x) < 110 && Math.abs(other.y - y) < 18))
        continue;
      named.push({ x, y });
      this.context.fillRect(x - 2, y - 2, 4, 4);
      this.context.fillText(town.name, x + 6, y + 4);
    }
  }
}
