import type { FormInstance } from "@/common/forms/form";
import { Live } from "@/live";
import { inject } from "@/registry";
import type { SelfSaving } from "@/ui/forms/self-saving";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { FormFilling } from "./form-filling";

/** Hands a form on, once at a time: nobody does so with what he hasn't seen. */
export class FormHandover extends Live {
  isRunning = false;
  /** It has not gone on, as others have changed this meanwhile: questions, by their ids, and other texts. */
  changed: string[] = [];

  constructor(
    private readonly filling: FormFilling,
    /** Visitors have nothing but what they send. */
    private readonly saving?: SelfSaving,
  ) {
    super();
  }

  /** Nothing is saved any more as soon as it has gone. */
  async hand(
    step: () => Promise<FormInstance | undefined>,
    onSent: (form: FormInstance) => void,
  ): Promise<void> {
    this.isRunning = true;
    const stepOnceSeen = async () => ((await this.isSeen()) ? step() : undefined);
    try {
      const sent = await (this.saving ? this.saving.send(stepOnceSeen) : step());
      if (sent) onSent(sent);
    } catch {
      // Of other failures, the person has been told.
      if (this.filling.isRefusedForGood) await this.filling.giveUp();
    } finally {
      this.isRunning = false;
    }
  }

  /** Whether others have changed what shows here. What, the person sees. */
  hasNews(): boolean {
    const { questions, edited } = this.filling;
    const shown = new Set(questions.map(({ id }) => id));
    this.changed = edited.changedByOthers.filter((name) => shown.has(name) || name.includes("/"));
    return this.changed.length > 0;
  }

  /** What is new shows now, and he may press once more. */
  private async isSeen(): Promise<boolean> {
    const { filling } = this;
    const notifications = inject(NotificationFactory);
    // Nobody types meanwhile, or leaves the form.
    notifications.showWithSpinner();
    const news = filling.edited.takeNews();
    await inject(ServerErrorService).told("FormHandover: Error loading a form", news);
    notifications.hide();
    if (!filling.isInHand) await filling.giveUp();
    await filling.askWhoseWordsCount();
    return filling.isInHand && !this.hasNews();
  }
}
