import { Live } from "@/live";

type Outcome = "free" | "taken" | "failed";

/** Asks the back end whether somebody else has a value already. Only the latest value counts. */
export class TakenCheck extends Live {
  private asked?: string;
  private outcome?: Outcome;
  private answer = Promise.resolve();

  constructor(private readonly isTaken: (value: string) => Promise<boolean>) {
    super();
  }

  get isRunning(): boolean {
    return this.asked !== undefined && !this.outcome;
  }

  /** Whether this is what came out for the value. */
  found(outcome: Outcome, value: string): boolean {
    return this.asked === value && this.outcome === outcome;
  }

  /** For a value of which it is known already. */
  put(value: string, outcome: Outcome): void {
    this.asked = value;
    this.outcome = outcome;
  }

  start(value: string): void {
    this.asked = value;
    this.outcome = undefined;
    this.answer = this.ask(value);
  }

  /** Resolves when the latest question is answered. */
  settled(): Promise<void> {
    return this.answer;
  }

  private async ask(value: string): Promise<void> {
    const outcome = await this.isTaken(value).then(
      (isTaken) => (isTaken ? "taken" : "free"),
      () => "failed" as const,
    );
    if (this.asked === value) this.outcome = outcome;
  }
}
