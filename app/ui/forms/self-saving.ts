import { watch } from "vue";
import { UserService } from "@/base/session/user.service";
import { warnOnReloadPage } from "@/base/utils/leave-page";
import { untilDrawn } from "@/base/utils/until-drawn";
import { Live } from "@/live";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/** After each save, so that not every letter is sent. */
const PAUSE = 5_000;

/** The same may stand open elsewhere: in another window, or as what was left of it. */
const otherWindows = new BroadcastChannel("vl-saved");
const hearing = new Set<SelfSaving>();
otherWindows.onmessage = ({ data }) => hearing.forEach((saving) => void saving.hear(data));

/** What somebody writes. */
interface Written {
  /** The same in all windows. */
  readonly name: string;
  readonly hasChanges: boolean;
  save(): Promise<unknown>;
  /**
   * Whoever saves at the same moment may take something away again: that is a change once more. Another
   * window of the same person has known what was there.
   */
  check(isOfOtherWindow: boolean): Promise<unknown>;
  /** It is tried again in a moment. */
  onFailure(): void;
  /** It is there no more, or whoever has left it can't mend what is wrong with it. */
  onLost(): void;
}

/**
 * Saves what somebody writes, meanwhile: the first change at once, and what is typed during a save, or has
 * failed, after a pause. Whoever leaves loses nothing: it goes on until all is saved.
 */
export class SelfSaving extends Live {
  private readonly user = inject(UserService);
  private readonly signInNumber = this.user.signInNumber;
  private readonly endings: (() => void)[] = [];
  private running?: Promise<void>;
  private pause?: ReturnType<typeof setTimeout>;
  private hasBegun = false;
  private isToBeChecked = false;
  /** Nothing is saved any more: the record is sent, or no longer there. */
  private isOver = false;

  constructor(private readonly written: Written) {
    super();
    this.begin();
  }

  /** Somebody writes, for the first time or again. */
  begin(): void {
    hearing.add(this);
    // In the window that comes next, all of it is there.
    const saveNow = () => this.saveNow();
    addEventListener("blur", saveNow);
    this.endings.push(
      () => removeEventListener("blur", saveNow),
      watch(
        () => this.written.hasChanges,
        // The letter is seen first.
        () => void untilDrawn().then(() => this.saveUnlessPaused()),
      ),
      warnOnReloadPage(() => this.state === "waiting"),
    );
  }

  /** What the screen says. Nothing before the first change, and after the record was sent. */
  get state(): "waiting" | "saved" | undefined {
    if (!this.hasBegun || !this.mayBeSaved) return undefined;
    return this.written.hasChanges ? "waiting" : "saved";
  }

  /** Sends the record on when no save is on its way any more. Without an answer, saving resumes. */
  async send<R>(send: () => Promise<R>): Promise<R> {
    this.isOver = true;
    let answer: R | undefined;
    try {
      while (this.running) await this.running;
      answer = await send();
      if (answer) this.tell();
      return answer;
    } finally {
      this.isOver = Boolean(answer);
      this.saveUnlessPaused();
    }
  }

  /** Without a pause, but behind the save that is on its way. */
  saveNow(): void {
    void this.saveRest();
  }

  /** The rest is saved at once, or behind the save that is on its way. */
  end(): void {
    for (const end of this.endings.splice(0)) end();
    void this.saveRest();
  }

  private tell(): void {
    const { name } = this.written;
    otherWindows.postMessage(name);
    for (const saving of hearing) if (saving !== this) void saving.hear(name);
  }

  /** Shows at once what was saved elsewhere, or that it was sent. */
  async hear(name: string): Promise<void> {
    if (name !== this.written.name) return;
    while (this.running) await this.running;
    if (this.mayBeSaved) this.running = this.check(true);
  }

  private saveUnlessPaused(): void {
    if (!this.running && !this.pause) void this.saveRest();
  }

  private async saveRest(): Promise<void> {
    while (this.running) await this.running;
    if (this.mayBeSaved && this.written.hasChanges) this.running = this.save();
    else if (this.pause) return;
    else if (this.mayBeSaved && this.isToBeChecked) this.running = this.check();
    else if (this.hasLeft) hearing.delete(this);
  }

  private async save(): Promise<void> {
    clearTimeout(this.pause);
    this.hasBegun = true;
    try {
      await this.written.save();
      this.tell();
      this.isToBeChecked = true;
    } catch (error) {
      this.failed(error);
    }
    this.running = undefined;
    this.pause = setTimeout(() => {
      this.pause = undefined;
      void this.saveRest();
    }, PAUSE);
  }

  private async check(isOfOtherWindow = false): Promise<void> {
    this.isToBeChecked = false;
    // The next save asks once more.
    await this.written.check(isOfOtherWindow).catch(() => undefined);
    this.running = undefined;
    void this.saveRest();
  }

  private failed(error: unknown): void {
    if (!this.mayBeSaved) return;
    const status = inject(ServerErrorService).getStatusCode(error) ?? 0;
    this.isOver = status === 409 || (this.hasLeft && isFinal(status));
    if (this.isOver) this.written.onLost();
    else this.written.onFailure();
  }

  private get hasLeft(): boolean {
    return this.endings.length === 0;
  }

  private get mayBeSaved(): boolean {
    return !this.isOver && this.signInNumber === this.user.signInNumber;
  }
}

/** The same record would be refused again. Some refusals are about the moment, and not about the record. */
const isFinal = (status: number) =>
  status >= 400 && status < 500 && ![401, 403, 408, 412, 429].includes(status);
