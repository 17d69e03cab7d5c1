import { isWebAddress, openableAddress } from "@/ui/links/addresses";
import { DialogController } from "./dialog";

interface Parameters {
  href: string;
}

/** Shows a page of somebody else inside the app. */
export class IframeController extends DialogController<Parameters> {
  /** Nothing where the address must not be shown here. */
  readonly page = outsidePage(this.parameters.href);
}

/** A page of the app's own origin is none: its scripts could reach out of the frame, with our rights. */
function outsidePage(href: string): URL | undefined {
  const address = openableAddress(href);
  if (!address || !isWebAddress(address)) return undefined;
  const page = new URL(address);
  return page.origin === location.origin ? undefined : page;
}
