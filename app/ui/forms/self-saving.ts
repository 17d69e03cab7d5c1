import { watch } from "vue";
import { t } from "@/base/language/texts";
import type { EditedRecord } from "@/base/records/edited-record";
import { UserService } from "@/base/session/user.service";
import { warnOnReloadPage } from "@/base/utils/leave-page";
import { untilDrawn } from "@/base/utils/until-drawn";
import { Live } from "@/live";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/** After each save, so that not every letter is sent. */
const PAUSE = 5_000;

/**
 * Saves a record while somebody writes it: the first change at once, and what is typed during a save, or
 * has failed, after a pause.
 */
export class SelfSaving<T extends object> extends Live {
  private readonly user = inject(UserService);
  private readonly signInNumber = this.user.signInNumber;
  private readonly endings: (() => void)[] = [];
  private running?: Promise<void>;
  private pause?: ReturnType<typeof setTimeout>;
  private hasBegun = false;
  /** Somebody without a line is told once, and not every few seconds. */
  private hasWarned = false;
  /** Nothing is saved any more: the record is sent, or no longer there. */
  private isOver = false;

  constructor(
    private readonly edited: EditedRecord<T>,
    private readonly write: (record: T) => Promise<unknown>,
  ) {
    super();
    this.begin();
  }

  /** Somebody writes, for the first time or again. */
  begin(): void {
    this.endings.push(
      watch(
        () => this.edited.hasChanges,
        // The letter is seen first.
        () => void untilDrawn().then(() => this.saveUnlessPaused()),
      ),
      warnOnReloadPage(() => this.state === "waiting"),
    );
  }

  /** What the screen says. Nothing before the first change, and after the record was sent. */
  get state(): "waiting" | "saved" | undefined {
    if (!this.hasBegun || !this.mayBeSaved) return undefined;
    return this.edited.hasChanges ? "waiting" : "saved";
  }

  /** Sends the record on when no save is on its way any more. Without an answer, saving resumes. */
  async send<R>(send: () => Promise<R>): Promise<R> {
    this.isOver = true;
    let answer: R | undefined;
    try {
      while (this.running) await this.running;
      answer = await send();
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

  /** Whoever leaves loses nothing: the rest is saved at once, or behind the save that is on its way. */
  end(): void {
    for (const end of this.endings.splice(0)) end();
    void this.saveRest();
  }

  private saveUnlessPaused(): void {
    if (!this.running && !this.pause) void this.saveRest();
  }

  private async saveRest(): Promise<void> {
    while (this.running) await this.running;
    if (!this.edited.hasChanges || !this.mayBeSaved) return;
    clearTimeout(this.pause);
    this.running = this.save();
  }

  private async save(): Promise<void> {
    this.hasBegun = true;
    try {
      await this.edited.save(this.write);
      this.hasWarned = false;
    } catch (error) {
      this.failed(error);
    }
    this.running = undefined;
    this.pause = setTimeout(() => {
      this.pause = undefined;
      void this.saveRest();
    }, PAUSE);
  }

  private failed(error: unknown): void {
    const status = inject(ServerErrorService).getStatusCode(error) ?? 0;
    const isConflict = status === 409;
    // What is refused, nobody who has left can mend. A line that was lost comes back.
    const isLost = this.endings.length === 0 && status > 0;
    if (!isConflict && this.mayBeSaved && (isLost || !this.hasWarned)) {
      this.hasWarned = true;
      const text = t("common.error.error_when_saving");
      inject(NotificationFactory).warning(text, undefined, { showTime: PAUSE });
    }
    this.isOver ||= isConflict || isLost;
  }

  private get mayBeSaved(): boolean {
    return !this.isOver && this.signInNumber === this.user.signInNumber;
  }
}
