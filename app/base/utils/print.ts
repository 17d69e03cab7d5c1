import { nextTick } from "vue";
import "./print.css";

const PRINTED = "vl-print-section";
const AROUND = "vl-print-around";

/**
 * Narrows every print to the open dialog or what the page is about, also one from the browser's menu, and
 * then takes it back.
 */
export function watchPrinting(): void {
  addEventListener("beforeprint", () => {
    const dialog = [...document.querySelectorAll(".vl-dialog__panel")].at(-1);
    const part = document.querySelector(`.${PRINTED}`) ?? dialog ?? document.querySelector("main");
    part?.classList.add(PRINTED);
    // Styles could find what lies around it alone, but would look for it at every change of the page.
    for (let around = part?.parentElement; around; around = around.parentElement) {
      around.classList.add(AROUND);
    }
  });
  addEventListener("afterprint", () => {
    for (const element of document.querySelectorAll(`.${PRINTED}, .${AROUND}`)) {
      element.classList.remove(PRINTED, AROUND);
    }
  });
}

/** Prints a part of the page; without one, the open dialog or else the page. */
export function printPageOrModal(part?: Element): void {
  part?.classList.add(PRINTED);
  // The browser says so, too, but leaves no time to draw what only paper shows.
  dispatchEvent(new Event("beforeprint"));
  void nextTick(() => print());
}
