/*
 * Carries out what can happen to an event: saving, publishing, canceling and deleting. The methods
 * that need consent ask first and stop with an empty answer when it is refused; then carryOut runs
 * the work between a progress and a success message. How an event is saved is left to the caller,
 * who passes a function that gets the notice, while the other changes go straight to the cache.
 */
import { t } from "@/base/language/texts";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import { type GroupEvent, isPoll, type Notice } from "@/common/group-events/group-event";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { askWithNotice } from "./ask-with-notice";

const SILENT: Notice = { notify: false, message: "" };

type Save = (notice: Notice) => Promise<GroupEvent>;

/**
 * Each name is also the end of two text keys that carryOut puts together, one for the title and
 * one for the body, so a new one needs both texts.
 */
type Failure =
  "save_event_error" | "publish_event_error" | "cancel_event_error" | "delete_event_error";

/**
 * What can become of an event: each change asks first where members notice it, and tells what came of it.
 * The answer is the event as it is now, or nothing.
 */
export class EventEdits {
  private readonly cache = inject(EventCacheService);
  private readonly notifications = inject(NotificationFactory);
  private readonly isPoll: boolean;

  constructor(
    private readonly event: GroupEvent,
    private readonly notice?: Notice,
  ) {
    this.isPoll = isPoll(event);
  }

  saveDraft(save: Save): Promise<GroupEvent | undefined> {
    return this.carryOut("save", "save_event_error", () => save(SILENT));
  }

  async savePublished(save: Save): Promise<GroupEvent | undefined> {
    const notice = await askWithNotice(
      {
        title: this.isPoll
          ? t("events.popup.title.update_published_event_voting")
          : t("events.popup.title.update_published_event_scheduled"),
        okText: t("common.button.yes_save_changes"),
      },
      this.notice,
    );
    // A refused question gives no notice; that is then the answer, and save isn't called.
    return notice && this.carryOut("save", "save_event_error", () => save(notice));
  }

  async publish(): Promise<GroupEvent | undefined> {
    const notice = await this.askToPublish();
    // The notice can be relied on here, because publish is called only behind the check in the
    // return.
    const publish = () => this.cache.publish(this.event, notice!);
    return notice && this.carryOut("publish", "publish_event_error", publish);
  }

  /** Where only the saving has worked, the event is there, and the next attempt publishes that one. */
  async saveAndPublish(save: Save): Promise<GroupEvent | undefined> {
    const notice = await this.askToPublish();
    if (!notice) return undefined;
    // Two runs of carryOut, so that each step has its own failure text. The saving is silent, as
    // the notice goes out with the publishing. That takes the saved event and not the draft,
    // because a new draft has no id yet.
    const saved = await this.carryOut("publish", "save_event_error", () => save(SILENT));
    if (!saved) return undefined;
    const publish = () => this.cache.publish(saved, notice);
    return this.carryOut("publish", "publish_event_error", publish);
  }

  async cancel(): Promise<GroupEvent | undefined> {
    const notice = await askWithNotice({
      title: this.isPoll
        ? t("events.popup.title.cancel_published_event_voting")
        : t("events.popup.title.cancel_published_event_scheduled"),
      body: this.isPoll
        ? t("events.popup.body.cancel_published_event_voting")
        : t("events.popup.body.cancel_published_event_scheduled"),
      okText: t("events.button.confirm_canceling_event"),
      noText: t("common.button.no"),
      isFinal: true,
    });
    const cancel = () => this.cache.cancel(this.event, notice!);
    return notice && this.carryOut("save", "cancel_event_error", cancel);
  }

  async remove(): Promise<boolean> {
    const notice = await this.askToRemove();
    if (!notice) return false;
    // The event is handed on only to have a value: without one, carryOut would give undefined, and
    // remove would read that as a failure.
    const remove = async () => {
      await this.cache.remove(this.event, notice);
      return this.event;
    };
    return Boolean(await this.carryOut("delete", "delete_event_error", remove));
  }

  private askToPublish() {
    return askWithNotice(
      {
        title: this.isPoll
          ? t("events.popup.title.publish_event_poll")
          : t("events.popup.title.publish_event_scheduled"),
        okText: t("events.button.confirm_publishing_event"),
      },
      this.notice,
    );
  }

  private async askToRemove(): Promise<Notice | undefined> {
    const { published, canceled } = this.event;
    const title = this.isPoll
      ? t("events.popup.title.delete_event_poll")
      : t("events.popup.title.delete_event_scheduled");
    const body = this.isPoll
      ? t("events.popup.body.delete_event_poll")
      : t("events.popup.body.delete_event_scheduled");
    const okText = t("common.button.yes_delete");
    // Members may know of a published event, so they can be notified. A draft, or an event that is
    // canceled already, takes a plain confirmation and goes silently.
    if (published && !canceled) return askWithNotice({ title, body, okText, isFinal: true });
    const isSure = await inject(VlPopupService).confirmDelete(title, body, okText);
    return isSure ? SILENT : undefined;
  }

  /**
   * Failed work doesn't reject but gives undefined, so callers only look for a value. The work
   * starts inside the try and after the spinner is shown; told gets the running promise along with
   * the texts for a failure.
   */
  private async carryOut(
    doing: "save" | "publish" | "delete",
    failure: Failure,
    work: () => Promise<GroupEvent>,
  ): Promise<GroupEvent | undefined> {
    this.notifications.showWithSpinner(t(`common.notification.${doing}_progress`));
    try {
      const event = await inject(ServerErrorService).told(`EventEdits: ${failure}`, work(), [
        `events.notification.body.${failure}`,
        `events.notification.title.${failure}`,
      ]);
      this.notifications.success(t(`common.notification.${doing}_success`));
      return event;
    } catch {
      return undefined;
    }
  }
}
