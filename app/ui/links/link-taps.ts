import { inject } from "@/registry";
import { LinkActionSheetService } from "@/ui/action-sheet/link-action-sheet.service";
import { isWebAddress, openableAddress } from "./addresses";
import { isInternalAppLink } from "./app-links";
import { VlOpenUrlService } from "./vl-open-url.service";

/** How long a finger rests on a link that it holds, and how far it may stray meanwhile. */
const HOLD_TIME = 500;
const HOLD_DISTANCE = 10;

let holding: ReturnType<typeof setTimeout> | undefined;
let heldAt = { x: 0, y: 0 };

/**
 * Opens every link that leads out of the app the app's own way, wherever it stands on the page, unless
 * it is marked with `data-opens-itself`. A link that is held down says what can be done with it; a
 * mouse has the browser's own menu for that.
 */
export function watchLinks(): void {
  document.addEventListener("click", tapped, { capture: true });
  document.addEventListener("touchstart", pressed, { passive: true });
  document.addEventListener("touchmove", moved, { passive: true });
  document.addEventListener("touchend", letGo);
  document.addEventListener("touchcancel", letGo);
  document.addEventListener("contextmenu", (event) => {
    const isByTouch = (event as PointerEvent).pointerType === "touch";
    if (isByTouch && addressAt(event)) event.preventDefault();
  });
}

function tapped(event: MouseEvent): void {
  const address = addressAt(event);
  // With one of these keys the browser opens a new tab or window by itself.
  if (!address || event.ctrlKey || event.metaKey || event.shiftKey) return;
  if ((event.target as Element).closest("[data-opens-itself]")) return;
  event.preventDefault();
  event.stopPropagation();
  inject(VlOpenUrlService).openUrlInAppBrowser(address);
}

function pressed(event: TouchEvent): void {
  letGo();
  const address = addressAt(event);
  const [finger, secondFinger] = event.touches;
  if (!address || !finger || secondFinger) return;
  heldAt = { x: finger.clientX, y: finger.clientY };
  holding = setTimeout(() => showActions(address), HOLD_TIME);
}

function moved({ touches: [finger] }: TouchEvent): void {
  if (!finger) return;
  const distance = Math.hypot(finger.clientX - heldAt.x, finger.clientY - heldAt.y);
  if (distance > HOLD_DISTANCE) letGo();
}

function letGo(): void {
  clearTimeout(holding);
}

function showActions(address: string): void {
  // The finger that lets go would otherwise tap what lies over the link by then.
  document.addEventListener("touchend", (event) => event.preventDefault(), { once: true });
  const sheets = inject(LinkActionSheetService);
  if (isWebAddress(address)) sheets.showUrlActionSheet(address);
  else sheets.showEmailActionSheet(address);
}

/** Where the link under a finger or mouse leads, if that is a web or mail address outside the app. */
function addressAt(event: Event): string | undefined {
  const link = (event.target as Element).closest<HTMLAnchorElement>("a[href]");
  // Whoever writes a text only puts the cursor into its links.
  if (!link || link.isContentEditable) return undefined;
  const address = openableAddress(link.getAttribute("href") ?? "");
  const isOurs = address && /^(https?|mailto):/.test(address) && !isInternalAppLink(address);
  return isOurs ? address : undefined;
}
