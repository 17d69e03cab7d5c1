import { Field } from "@/ui/forms/field";
import { DialogController } from "@/ui/modal/dialog";

interface Parameters {
  title: string;
  address: string;
}

/** Something before a colon, as in "mailto:", or a place in the app. */
const WHOLE_ADDRESS = /^([a-z][a-z\d+.-]*:|\/\/|#|\/)/i;
const RUNS = /^\s*(javascript|vbscript|data):/i;

/** Asks for an address. Answers nothing when the person changes their mind, and "" to take a link away. */
export class EditLinkController extends DialogController<Parameters, string> {
  readonly title = this.parameters.title;
  readonly hadAddress = this.parameters.address !== "";
  address = new Field(this.parameters.address, {
    rules: { invalid: (address) => !RUNS.test(address) },
  });

  done(): void {
    if (!this.address.check()) return;
    const address = this.address.value.trim();
    if (!address || WHOLE_ADDRESS.test(address)) return this.closeModal(address);
    this.closeModal(`${address.includes("@") ? "mailto:" : "https://"}${address}`);
  }

  remove(): void {
    this.closeModal("");
  }
}
