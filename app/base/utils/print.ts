import "./print.css";

const PRINTED = "vl-print-section";

/**
 * Narrows every print to the open dialog or what the page is about, also one from the browser's menu, and
 * then takes it back.
 */
export function watchPrinting(): void {
  addEventListener("beforeprint", () => {
    if (document.querySelector(`.${PRINTED}`)) return;
    const dialog = [...document.querySelectorAll(".vl-dialog__panel")].at(-1);
    (dialog ?? document.querySelector("main"))?.classList.add(PRINTED);
  });
  addEventListener("afterprint", () => {
    document.querySelector(`.${PRINTED}`)?.classList.remove(PRINTED);
  });
}

/** Prints a part of the page; without one, the open dialog or else the page. */
export function printPageOrModal(part?: Element): void {
  part?.classList.add(PRINTED);
  print();
}
