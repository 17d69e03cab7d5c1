import { Config } from "@/config";

/** Why the app may have missed something. */
export type ResumeKind = "Resume" | "Active" | "Online" | "Resume_Browser" | "Click";

/** "resume" and "active" tell of the same moment: whichever comes first within this time counts. */
const RECENT = 2000;

interface Listener {
  onResume(kind: ResumeKind): void;
  onBrowserPauseOrResume(isPaused: boolean): void;
}

/** What hears "online" and "offline": the bridge tells the document of the connection, the browser the window. */
export const connectionEvents = (): EventTarget =>
  Config.IsBuildTargetBrowser ? window : document;

/** Watches the device and the browser window for moments in which the app comes back. */
export function listenToResume(listener: Listener) {
  const state = {
    isOnline: navigator.onLine,
    isPaused: false,
    isRecentlyResumed: () => Date.now() < recentlyResumedUntil,
  };
  let recentlyResumedUntil = 0;
  let recentlyActiveUntil = 0;
  let lastFocusEvent: string | undefined;

  function setPaused(isPaused: boolean): void {
    state.isPaused = isPaused;
  }

  document.addEventListener("pause", () => setPaused(true));
  document.addEventListener("resume", () => {
    setPaused(false);
    if (Date.now() < recentlyActiveUntil) return;
    listener.onResume("Resume");
    recentlyResumedUntil = Date.now() + RECENT;
  });
  document.addEventListener("active", () => {
    if (state.isRecentlyResumed()) return;
    listener.onResume("Active");
    recentlyActiveUntil = Date.now() + RECENT;
  });

  const connection = connectionEvents();
  connection.addEventListener("offline", () => {
    state.isOnline = false;
  });
  connection.addEventListener("online", () => {
    state.isOnline = true;
    listener.onResume("Online");
  });

  function focusChanged({ type }: Event): void {
    if (type === lastFocusEvent) return;
    lastFocusEvent = type;
    setPaused(type === "blur");
    listener.onBrowserPauseOrResume(state.isPaused);
    if (type === "focus") listener.onResume("Resume_Browser");
  }
  if (Config.IsBuildTargetBrowser) {
    addEventListener("blur", focusChanged);
    addEventListener("focus", focusChanged);
  }

  document.body.addEventListener(
    "click",
    () => {
      if (!state.isPaused) return;
      setPaused(false);
      listener.onResume("Click");
    },
    { once: true },
  );
  return state;
}
