import { Live } from "@/live";
import type { Field } from "./field";

type AnyField = Pick<Field<never>, "check" | "hasNewValue" | "isFine" | "wasLeft" | "wasChanged">;

/** Fields that are sent together. */
export class Form extends Live {
  isSending = false;
  private readonly fields: AnyField[];

  constructor(...fields: AnyField[]) {
    super();
    this.fields = fields;
  }

  /** Whether the person sees a mistake that still stands: the form cannot be sent like this. */
  get isBlocked(): boolean {
    return this.fields.some(({ wasLeft, wasChanged, isFine }) => wasLeft && wasChanged && !isFine);
  }

  hasNewValues(): boolean {
    return this.fields.some((field) => field.hasNewValue());
  }

  /** Shows all that is wrong at once; when nothing is, does the work, once at a time. */
  async send(work: () => Promise<void>): Promise<void> {
    const isFine = this.fields.map((field) => field.check()).every(Boolean);
    if (this.isSending || !isFine) return;
    this.isSending = true;
    try {
      await work();
    } finally {
      this.isSending = false;
    }
  }
}
