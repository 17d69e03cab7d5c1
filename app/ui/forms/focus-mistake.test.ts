import { expect, test } from "vitest";
import { focusMistake } from "./focus-mistake";

test("the first mistake gets the focus, also where it is a switch", async () => {
  document.body.innerHTML = `<form>
    <button id="fine"></button>
    <label class="is-wrong"><div id="switch" role="switch" tabindex="0"></div></label>
    <div class="is-wrong"><button id="add"></button></div>
  </form>`;
  await focusMistake(document.querySelector("form"));
  expect(document.activeElement?.id).toBe("switch");
});
