import type { App } from "vue";

/** Puts the app in the place of what the host page has shown, and goes on with what somebody did there. */
export function replaceFirstPicture(app: App): void {
  const picture = document.querySelector(".first-picture button");
  const hasFocus = picture === document.activeElement;
  const isPressed = picture?.getAttribute("aria-busy") === "true";
  app.mount("#app");
  const button = document.querySelector<HTMLElement>(".public-home .sign-in");
  if (hasFocus) button?.focus();
  if (isPressed) button?.click();
}
