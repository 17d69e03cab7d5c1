import { Field } from "@/ui/forms/field";
import { DialogController } from "@/ui/modal/dialog";
import { openableAddress } from "./addresses";
import { isInternalAppLink } from "./app-links";

interface Parameters {
  title: string;
  address: string;
}

/** Something before a colon, as in "mailto:" but not "intranet:8080", or a place in the app. */
const WHOLE_ADDRESS = /^(tel:|[a-z][a-z\d+-]*:(?!\d+(\/|$))|#|\/)/i;
/** Some words. Chromium takes them for an address. */
const NO_HOST = /^https?:\/\/[^/?#]*\s/i;
const PHONE = /^\+?[\d\s()/-]{3,}$/;

/** As people write it, without its beginning: "corvane.example", "ada@corvane.example" or "+49 40 1234". */
function complete(written: string): string {
  const address = written.trim();
  if (!address || WHOLE_ADDRESS.test(address)) return address;
  if (PHONE.test(address)) return `tel:${address.replace(/[^\d+]/g, "")}`;
  // Pages of people, too, have such a sign in their addresses.
  return `${/^[^/]+@/.test(address) ? "mailto:" : "https://"}${address}`;
}

/** Readers can press no other link. */
const canBeOpened = (address: string): boolean =>
  isInternalAppLink(address) || Boolean(openableAddress(address) && !NO_HOST.test(address));

/** Asks for an address. Answers nothing when the person changes their mind, and "" to take a link away. */
export class EditLinkController extends DialogController<Parameters, string> {
  readonly title = this.parameters.title;
  readonly hadAddress = this.parameters.address !== "";
  address = new Field(this.parameters.address, {
    rules: {
      invalid: (address) =>
        !address.trim() || address === this.parameters.address || canBeOpened(complete(address)),
    },
  });

  done(): void {
    if (!this.address.check()) return;
    const { value } = this.address;
    // Links to messages and people have addresses of their own kind.
    this.closeModal(value === this.parameters.address ? value : complete(value));
  }

  remove(): void {
    this.closeModal("");
  }
}
