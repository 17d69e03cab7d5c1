import { inject } from "@/registry";
import { VlUpdateService } from "./vl-update.service";

/** Whether the person looks at the app. */
export function isInFront(): boolean {
  return !document.hidden && !inject(VlUpdateService).isPaused();
}
