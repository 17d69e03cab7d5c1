/** How long a finger rests on what it holds, and how far it may stray meanwhile. */
const HOLD_TIME = 500;
const HOLD_DISTANCE = 10;

/** Notices a finger that rests in one place. What it touches hands in its touches. */
export class FingerHold {
  private holding?: ReturnType<typeof setTimeout>;
  private heldAt = { x: 0, y: 0 };

  begin({ touches: [finger, secondFinger] }: TouchEvent, whenHeld: () => void): void {
    this.end();
    if (!finger || secondFinger) return;
    this.heldAt = { x: finger.clientX, y: finger.clientY };
    this.holding = setTimeout(() => {
      ignoreRelease();
      whenHeld();
    }, HOLD_TIME);
  }

  move({ touches: [finger] }: TouchEvent): void {
    if (!finger) return;
    const distance = Math.hypot(finger.clientX - this.heldAt.x, finger.clientY - this.heldAt.y);
    if (distance > HOLD_DISTANCE) this.end();
  }

  end(): void {
    clearTimeout(this.holding);
  }
}

/** The finger that lets go would otherwise tap what lies there by then. One that scrolls on taps nothing. */
function ignoreRelease(): void {
  const end = new AbortController();
  const ignore = (event: Event) => {
    event.preventDefault();
    end.abort();
  };
  for (const name of ["touchend", "touchcancel"]) {
    document.addEventListener(name, ignore, { signal: end.signal });
  }
}

/** Phones ask for the browser's menu, too, where a finger rests; a mouse does with its right button. */
export function isByTouch(event: Event): boolean {
  return (event as PointerEvent).pointerType === "touch";
}

/** One for all: what is drawn anew meanwhile listens anew, and must still hear that the finger has gone. */
const menuHold = new FingerHold();

/**
 * For `v-on` of what has a menu: opens it for a finger that rests there, and for the right mouse button. A list
 * learns where.
 */
export function listenForMenu(open: (place: Element) => void) {
  const openAt = ({ target }: Event) => open(target as Element);
  return {
    contextmenu(event: Event) {
      event.preventDefault();
      if (!isByTouch(event)) openAt(event);
    },
    touchstartPassive: (event: TouchEvent) => menuHold.begin(event, () => openAt(event)),
    touchmovePassive: (event: TouchEvent) => menuHold.move(event),
    touchend: () => menuHold.end(),
    touchcancel: () => menuHold.end(),
  };
}
