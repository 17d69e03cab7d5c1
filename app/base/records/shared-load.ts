import { SignInEnded } from "@/base/session/sign-in-ended";
import { UserService } from "@/base/session/user.service";
import { connectionEvents } from "@/base/update/resume-triggers";
import { Live } from "@/live";
import { inject } from "@/registry";

type Doing = "loading" | "refreshing";
export type LoadingState = Doing | `${Doing}_error` | "loaded";

/**
 * One load at a time, shared by all who ask for it. One that has failed is tried again when the line is back. It
 * ends with its sign-in: an answer that comes later changes nothing. So a load does not take its answer over, but
 * answers how that is done:
 *
 *     new SharedLoad(async () => {
 *       const asked = this.links.ask();
 *       const links = await this.data.loadLinks();
 *       return () => this.links.merge(links, asked);
 *     });
 */
export class SharedLoad<T> extends Live {
  /** Of the last load that has ended. */
  private outcome?: "success" | "failure";
  private user = inject(UserService);
  private running?: Promise<T>;
  private signInNumber = 0;
  private count = 0;

  constructor(private readonly load: () => Promise<() => T>) {
    super();
  }

  get isRunning(): boolean {
    return this.running !== undefined && this.signInNumber === this.user.signInNumber;
  }

  /** What a screen says of a list: "loading" is without anything to show yet. */
  state(isEmpty: boolean): LoadingState {
    const doing = isEmpty ? "loading" : "refreshing";
    if (this.isRunning || (isEmpty && !this.outcome)) return doing;
    return this.outcome === "failure" ? `${doing}_error` : "loaded";
  }

  /** Begins a load, or joins the one that is running. */
  run(): Promise<T> {
    if (!this.isRunning) {
      this.signInNumber = this.user.signInNumber;
      this.running = this.carryOut(++this.count);
    }
    return this.running!;
  }

  /** For who knows of a change that the running load may have missed: one more follows it, for all of them. */
  async runAgain(): Promise<T> {
    const { signInNumber } = this.user;
    if (this.isRunning) await this.running!.catch(() => undefined);
    if (signInNumber !== this.user.signInNumber) throw new SignInEnded();
    return this.run();
  }

  /** Nobody waits for the running load any more. */
  drop(): void {
    this.count++;
    this.end();
  }

  private async carryOut(number: number): Promise<T> {
    const isWanted = () => number === this.count && this.isRunning;
    try {
      const takeOver = await this.load();
      if (!isWanted()) throw new SignInEnded();
      const result = takeOver();
      this.end("success");
      return result;
    } catch (error) {
      if (isWanted()) this.failed();
      throw error;
    }
  }

  private failed(): void {
    this.end("failure");
    const { count, signInNumber } = this;
    const tryAgain = () => {
      const isPresent = count === this.count && signInNumber === this.user.signInNumber;
      if (isPresent) this.run().catch(() => undefined);
    };
    connectionEvents().addEventListener("online", tryAgain, { once: true });
  }

  private end(outcome?: "success" | "failure"): void {
    this.running = undefined;
    this.outcome = outcome;
  }
}
