/*
 * Builds forms with marked mistakes and checks which element focusMistake gives the focus to, also
 * when a popup has just been closed.
 */
import { expect, test } from "vitest";
import { overlayStack } from "@/ui/overlay/overlay-stack";
import { focusMistake } from "./focus-mistake";

test("the first mistake gets the focus, also where it is a switch", async () => {
  document.body.innerHTML = `<form>
    <button id="fine"></button>
    <section class="is-wrong">
      <input id="fine-row">
      <label class="is-wrong"><div id="switch" role="switch" tabindex="0"></div></label>
    </section>
    <div class="is-wrong"><button id="add"></button></div>
  </form>`;
  // The section is marked too, but holds another mark, so its first input is passed over for the
  // switch inside the marked label.
  await focusMistake(document.querySelector("form"));
  expect(document.activeElement?.id).toBe("switch");
});

test("a popup that tells of the mistake gives the focus to it, and not back to the button", async () => {
  document.body.innerHTML = `<form>
    <div class="q-field--error"><input id="name"></div>
    <button id="save"></button>
  </form>`;
  document.getElementById("save")!.focus();
  const closePopup = overlayStack.add({ dismiss: () => undefined });
  closePopup();
  await focusMistake(document.querySelector("form"));
  // Waits one turn of the timers, so that a focus given back late to the button would show.
  await new Promise((resolve) => setTimeout(resolve));
  expect(document.activeElement?.id).toBe("name");
});
