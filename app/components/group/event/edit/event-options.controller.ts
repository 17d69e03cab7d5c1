import type { EventOptions, GroupEvent } from "@/common/group-events/group-event";
import { DialogController } from "@/ui/modal/dialog";

interface Parameters {
  options: EventOptions;
  price?: GroupEvent["price"];
  isPoll: boolean;
  /** Then what people have relied on stays. */
  isPublished: boolean;
}

/** How many a limit begins with. */
const FIRST_LIMIT = 12;

export class EventOptionsController extends DialogController<
  Parameters,
  Pick<Parameters, "options" | "price">
> {
  readonly options = { ...this.parameters.options };
  price = this.parameters.price && { ...this.parameters.price };
  readonly isPoll = this.parameters.isPoll;
  readonly isPublished = this.parameters.isPublished;

  setLimited(isLimited: boolean): void {
    this.options.maxParticipants = isLimited ? FIRST_LIMIT : undefined;
  }

  setPayable(isPayable: boolean): void {
    this.options.payable = isPayable;
    this.price ??= { currency: "EUR" };
  }

  done(): void {
    // An emptied field leaves an empty text.
    const price = this.price && { ...this.price, amount: this.price.amount || undefined };
    this.closeModal({ options: this.options, price });
  }
}
