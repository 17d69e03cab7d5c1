import { watchEffect } from "vue";
import { UserService } from "@/base/session/user.service";
import { Config } from "@/config";
import { vlPlatformReady } from "@/device/platform-ready";
import { vlHelper } from "@/device/vl-helper";
import { inject } from "@/registry";

/** Tells the style sheets where the app runs and whether somebody is signed in. */
export function markPage(): void {
  const { classList } = document.body;
  classList.add(Config.IsBuildTargetBrowser ? "vl-platform-browser" : "vl-platform-device");

  // After the user interface library, which sets these classes by other rules.
  queueMicrotask(markDeviceKind);

  const user = inject(UserService);
  watchEffect(() => {
    classList.toggle("signed-in", user.signedIn());
    classList.toggle("not-signed-in", !user.signedIn());
  });
  void vlPlatformReady().then(markHairlines);
}

/** On phones that work for the app, the size of the window says enough. */
function markDeviceKind(): void {
  const isOnDevice = vlHelper.isDeviceBridgeSupported();
  const { isMobile, isTablet, isDesktop } = Config.OS;
  const { classList } = document.body;
  classList.toggle("mobile", isMobile && !isOnDevice);
  classList.toggle("tablet", isTablet && !isOnDevice);
  classList.toggle("desktop", isDesktop && !isOnDevice);
}

/** On sharp screens a border of half a pixel is a line of its own, where the browser draws it. */
function markHairlines(): void {
  if (devicePixelRatio < 2) return;
  const line = document.createElement("div");
  line.style.border = "0.5px solid transparent";
  document.body.append(line);
  document.documentElement.classList.toggle("hairlines", line.offsetHeight === 1);
  line.remove();
}

/** Scrolling with the mouse over a number that was just typed must not change it. */
export function protectNumberFields(): void {
  if (!Config.IsBuildTargetBrowser) return;
  addEventListener(
    "wheel",
    () => {
      const focused = document.activeElement;
      if (focused instanceof HTMLInputElement && focused.type === "number") focused.blur();
    },
    { passive: true },
  );
}

/** Links and pictures can be dragged by themselves. Quasar takes no pull and no swipe that begins on what can. */
export function letFingersPullLinks(): void {
  const letPull = ({ target }: TouchEvent) => {
    if (!(target instanceof HTMLElement) || target.isContentEditable) return;
    if (target.draggable && !target.hasAttribute("draggable")) target.draggable = false;
  };
  document.addEventListener("touchstart", letPull, { capture: true, passive: true });
}

/**
 * A turned phone gives fields another width. Quasar's growing ones measure their text while somebody types, and
 * when an animation has ended.
 */
export function refitGrowingFields(): void {
  addEventListener("resize", () => {
    for (const field of document.querySelectorAll(".q-textarea--autogrow textarea")) {
      field.dispatchEvent(new Event("animationend"));
    }
  });
}
