import { inject } from "@/registry";
import { LinkActionSheetService } from "@/ui/action-sheet/link-action-sheet.service";
import { FingerHold, isByTouch } from "@/ui/touch/finger-hold";
import { isWebAddress, openableAddress } from "./addresses";
import { isInternalAppLink } from "./app-links";
import { VlOpenUrlService } from "./vl-open-url.service";

const hold = new FingerHold();

/**
 * Opens every link that leads out of the app the app's own way, wherever it stands on the page, unless
 * it is marked with `data-opens-itself`. Phones show the page over the app; with `data-opens-outside`
 * their browser shows it. A link that is held down says what can be done with it; a
 * mouse has the browser's own menu for that.
 */
export function watchLinks(): void {
  document.addEventListener("click", tapped, { capture: true });
  document.addEventListener("touchstart", pressed, { passive: true });
  document.addEventListener("touchmove", (event) => hold.move(event), { passive: true });
  document.addEventListener("touchend", () => hold.end());
  document.addEventListener("touchcancel", () => hold.end());
  document.addEventListener("contextmenu", (event) => {
    const address = isByTouch(event) && addressAt(event);
    if (address && !isTelephone(address)) event.preventDefault();
  });
}

function tapped(event: MouseEvent): void {
  const address = addressAt(event);
  // With one of these keys the browser opens a new tab or window by itself.
  if (!address || event.ctrlKey || event.metaKey || event.shiftKey) return;
  if ((event.target as Element).closest("[data-opens-itself]")) return;
  event.preventDefault();
  event.stopPropagation();
  const urls = inject(VlOpenUrlService);
  if ((event.target as Element).closest("[data-opens-outside]")) urls.openUrl(address);
  else urls.openUrlInAppBrowser(address);
}

function pressed(event: TouchEvent): void {
  const address = addressAt(event);
  if (address && !isTelephone(address)) hold.begin(event, () => showActions(address));
  else hold.end();
}

function showActions(address: string): void {
  const sheets = inject(LinkActionSheetService);
  if (isWebAddress(address)) sheets.showUrlActionSheet(address);
  else sheets.showEmailActionSheet(address);
}

const isTelephone = (address: string) => address.startsWith("tel:");

/** Where the link under a finger or mouse leads, if that is outside the app. */
function addressAt(event: Event): string | undefined {
  const link = (event.target as Element).closest<HTMLAnchorElement>("a[href]");
  // Whoever writes a text only puts the cursor into its links.
  if (!link || link.isContentEditable) return undefined;
  const address = openableAddress(link.getAttribute("href") ?? "");
  return address && !isInternalAppLink(address) ? address : undefined;
}
