import { EditedRecord } from "@/base/records/edited-record";
import type { EventOptions, GroupEvent } from "@/common/group-events/group-event";
import { keepChanges } from "@/ui/forms/kept-changes";
import { DialogController } from "@/ui/modal/dialog";

interface Settings {
  options: EventOptions;
  price?: GroupEvent["price"];
}

interface Parameters extends Settings {
  /** Tells the event from others, for whoever has to leave its settings half done. */
  name: string;
  isPoll: boolean;
  /** Then what people have relied on stays. */
  isPublished: boolean;
}

/** How many a limit begins with. */
const FIRST_LIMIT = 12;

export class EventOptionsController extends DialogController<Parameters, Settings> {
  private readonly edited = new EditedRecord<Settings>({
    options: this.parameters.options,
    price: this.parameters.price,
  });
  readonly kept = keepChanges(`options of ${this.parameters.name}`, this.edited);
  readonly isPoll = this.parameters.isPoll;
  readonly isPublished = this.parameters.isPublished;

  get options(): EventOptions {
    return this.edited.draft.options;
  }

  get price(): Settings["price"] {
    return this.edited.draft.price;
  }

  setLimited(isLimited: boolean): void {
    this.options.maxParticipants = isLimited ? FIRST_LIMIT : undefined;
  }

  setPayable(isPayable: boolean): void {
    this.options.payable = isPayable;
    this.edited.draft.price ??= { currency: "EUR" };
  }

  done(): void {
    const { options, price } = this.edited.takeCopy();
    // An emptied field leaves an empty text.
    this.closeModal({ options, price: price && { ...price, amount: price.amount || undefined } });
  }
}
