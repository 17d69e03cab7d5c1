import type { Point } from "./camera";

interface Moves {
  /** In pixels. */
  move(by: Point): void;
  /** By steps, around a point that stays where it is. */
  zoom(steps: number, around: Point): void;
}

/** What lies within, a finger that only taps means that and not the map. */
const TAP = 5;
const WHEEL_STEP = 300;

/** Lets somebody move a map with the mouse, the wheel and one or two fingers. Answers how to end that. */
export function followHands(element: HTMLElement, moves: Moves): () => void {
  const fingers = new Map<number, Point>();
  let isMoving = false;

  const pointOf = ({ clientX, clientY }: MouseEvent): Point => {
    const { left, top } = element.getBoundingClientRect();
    return { x: clientX - left, y: clientY - top };
  };
  const hold = () => {
    const points = [...fingers.values()];
    const sum = points.reduce((one, other) => ({ x: one.x + other.x, y: one.y + other.y }));
    const middle = { x: sum.x / points.length, y: sum.y / points.length };
    return { middle, width: Math.hypot(points[0]!.x - middle.x, points[0]!.y - middle.y) };
  };

  const listeners = {
    pointerdown(event: PointerEvent) {
      if (event.button !== 0) return;
      if (fingers.size === 0) isMoving = false;
      fingers.set(event.pointerId, pointOf(event));
    },
    pointermove(event: PointerEvent) {
      const last = fingers.get(event.pointerId);
      if (!last) return;
      const point = pointOf(event);
      if (!isMoving && Math.hypot(point.x - last.x, point.y - last.y) < TAP) return;
      if (!isMoving) element.setPointerCapture(event.pointerId);
      isMoving = true;
      const before = hold();
      fingers.set(event.pointerId, point);
      const now = hold();
      moves.move({ x: now.middle.x - before.middle.x, y: now.middle.y - before.middle.y });
      if (before.width && now.width) moves.zoom(Math.log2(now.width / before.width), now.middle);
    },
    pointerup: ({ pointerId }: PointerEvent) => fingers.delete(pointerId),
    pointercancel: ({ pointerId }: PointerEvent) => fingers.delete(pointerId),
    wheel(event: WheelEvent) {
      event.preventDefault();
      moves.zoom(-event.deltaY / WHEEL_STEP, pointOf(event));
    },
    dblclick: (event: MouseEvent) => moves.zoom(1, pointOf(event)),
  };
  /** The end of a movement is no tap. */
  const swallow = (event: MouseEvent) => {
    if (isMoving) event.stopPropagation();
    isMoving = false;
  };

  const ending = new AbortController();
  const { signal } = ending;
  for (const [name, listener] of Object.entries(listeners)) {
    element.addEventListener(name, listener as EventListener, { signal, passive: false });
  }
  element.addEventListener("click", swallow, { signal, capture: true });
  return () => ending.abort();
}
