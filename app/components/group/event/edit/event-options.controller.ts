import { type Changes, EditedRecord } from "@/base/records/edited-record";
import type { EventOptions, GroupEvent } from "@/common/group-events/group-event";
import { readNumber, toTypedNumber } from "@/common/profile-fields/decimal-number";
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

export class EventOptionsController extends DialogController<Parameters, Changes<Settings>> {
  private readonly edited = new EditedRecord<Settings>({
    options: this.parameters.options,
    price: this.parameters.price,
  });
  readonly kept = keepChanges(`options of ${this.parameters.name}`, this.edited);
  /** What stands in the field of the price, also when that is no number. */
  private typedAmount?: string;
  readonly isPoll = this.parameters.isPoll;
  readonly isPublished = this.parameters.isPublished;

  get options(): EventOptions {
    return this.edited.draft.options;
  }

  get price(): Settings["price"] {
    return this.edited.draft.price;
  }

  get amount(): string {
    return this.typedAmount ?? toTypedNumber(String(this.price?.amount ?? ""));
  }

  set amount(typed: string) {
    this.typedAmount = typed;
    this.price!.amount = readNumber(typed);
  }

  get isAmountWrong(): boolean {
    const { amount = -1 } = this.price ?? {};
    return this.options.payable && this.amount.trim() !== "" && amount < 0;
  }

  setLimited(isLimited: boolean): void {
    this.options.maxParticipants = isLimited ? FIRST_LIMIT : undefined;
  }

  setPayable(isPayable: boolean): void {
    this.options.payable = isPayable;
    this.edited.draft.price ??= { currency: "EUR" };
  }

  done(): void {
    if (!this.isAmountWrong) this.closeModal(this.edited.takeChanges());
  }
}
