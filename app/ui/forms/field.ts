import { Live } from "@/live";

/** The rules of a field, by name. A rule answers whether the value is fine. */
export type Rules<T> = Record<string, (value: T) => boolean>;

interface FieldOptions<T> {
  rules?: Rules<T>;
  /** Hears every value that the person gives. */
  onChange?: (value: T) => void;
  /** How long after the last key a text counts. Leaving the field or sending the form takes it at once. */
  delay?: number;
}

/**
 * One field of a form: what was typed, also when it is wrong, and what is wrong with it. A mistake
 * shows only when the person has had a chance to type it right: after the field was changed and left,
 * or when the form was sent.
 */
export class Field<T = string> extends Live {
  /** What stands in the field, while it is being typed. */
  typed: T;
  /** What counts. */
  value: T;
  wasLeft = false;
  wasChanged = false;
  private taking?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly initial: T,
    private readonly options: FieldOptions<T> = {},
  ) {
    super();
    this.typed = initial;
    this.value = initial;
  }

  type(value: T): void {
    this.typed = value;
    clearTimeout(this.taking);
    this.taking = setTimeout(() => this.take(), this.options.delay ?? 300);
  }

  leave(): void {
    this.take();
    this.wasLeft = true;
  }

  /** Puts a value in place that the person did not type, such as the same number written better. */
  put(value: T): void {
    this.typed = value;
    this.value = value;
  }

  /** Puts back what stood there at first. */
  reset(): void {
    this.put(this.initial);
    this.wasLeft = this.wasChanged = false;
  }

  /** The name of the first rule that the value breaks. */
  get error(): string | undefined {
    return this.brokenRule(this.value);
  }

  /** Whether the field could be sent as it stands, also while it is being typed. */
  get isFine(): boolean {
    return this.allows(this.typed);
  }

  allows(value: T): boolean {
    return this.brokenRule(value) === undefined;
  }

  get shownError(): string | undefined {
    return this.wasLeft && this.wasChanged ? this.error : undefined;
  }

  /** Shows what is wrong, as sending the form does. Answers whether the value is fine. */
  check(): boolean {
    this.leave();
    this.wasChanged = true;
    return this.error === undefined;
  }

  hasNewValue(): boolean {
    return this.typed !== this.initial;
  }

  private brokenRule(value: T): string | undefined {
    const rules = this.options.rules ?? {};
    return Object.keys(rules).find((name) => !rules[name]?.(value));
  }

  private take(): void {
    clearTimeout(this.taking);
    if (this.typed === this.value) return;
    this.value = this.typed;
    this.wasChanged = true;
    this.options.onChange?.(this.value);
  }
}

export const required = (value: string) => value.trim() !== "";
export const atLeast = (length: number) => (value: string) => value.length >= length;
export const atMost = (length: number) => (value: string) => value.length <= length;
