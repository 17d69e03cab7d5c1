import { Live } from "@/live";

/** The rules of a field, by name. A rule answers whether the value is fine. */
export type Rules<T> = Record<string, (value: T) => boolean>;

/**
 * One field of a form: what was typed, also when it is wrong, and what is wrong with it. A mistake
 * shows only when the person has had a chance to type it right: after the field was changed and left,
 * or when the form was sent.
 */
export class Field<T = string> extends Live {
  wasLeft = false;
  wasChanged = false;
  private current: T;

  constructor(
    private readonly initial: T,
    private readonly rules: Rules<T> = {},
    /** Hears every new value. */
    private readonly onChange: (value: T) => void = () => {},
  ) {
    super();
    this.current = initial;
  }

  get value(): T {
    return this.current;
  }

  /** Takes what the person typed. */
  set value(value: T) {
    if (value === this.current) return;
    this.current = value;
    this.wasChanged = true;
    this.onChange(value);
  }

  /** Puts a value in place that the person did not type. */
  prefill(value: T): void {
    this.current = value;
  }

  /** The name of the first rule that the value breaks. */
  get error(): string | undefined {
    return Object.keys(this.rules).find((name) => !this.rules[name]?.(this.current));
  }

  get shownError(): string | undefined {
    return this.wasLeft && this.wasChanged ? this.error : undefined;
  }

  /** Shows what is wrong, as sending the form does. Answers whether the value is fine. */
  check(): boolean {
    this.wasLeft = true;
    this.wasChanged = true;
    return this.error === undefined;
  }

  hasNewValue(): boolean {
    return this.current !== this.initial;
  }
}

/** Checks all fields, so that every mistake shows at once. */
export function checkFields(...fields: Pick<Field<never>, "check">[]): boolean {
  return fields.map((field) => field.check()).every(Boolean);
}

export const required = (value: string) => value.trim() !== "";
export const atLeast = (length: number) => (value: string) => value.length >= length;
export const atMost = (length: number) => (value: string) => value.length <= length;
