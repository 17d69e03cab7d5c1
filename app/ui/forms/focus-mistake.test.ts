import { expect, test } from "vitest";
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
  await focusMistake(document.querySelector("form"));
  expect(document.activeElement?.id).toBe("switch");
});
