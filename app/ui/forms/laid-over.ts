import { t } from "@/base/language/texts";
import type { WrittenTexts } from "@/base/records/written-texts";
import { inject } from "@/registry";
import { AlreadyTold } from "@/ui/notification/already-told";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

interface Written {
  readonly written: WrittenTexts;
  /** Hears what is there before anything is sent. */
  catchUp?(present: object): void;
}

/** What somebody writes, as `EditedRecord` does. */
interface Edited<P extends object> extends Written {
  layOver<R extends P>(present: R): R;
}

/** What somebody has changed, laid over the record as it is by now: every editor saves that. */
export async function laidOver<P extends object, R extends P>(
  edited: Edited<P>,
  load: () => Promise<R | undefined>,
): Promise<R> {
  return edited.layOver(await loadUndisputed(edited, load));
}

/**
 * The record as it is by now, for whoever is about to save his changes in it. Whoever would take away what was
 * written there meanwhile is asked first, and others may save more until he answers: so it is loaded again then.
 * After his no, or where the record is gone, it rejects: the editor stays open, with all that was typed.
 */
export async function loadUndisputed<R extends object>(
  edited: Written,
  load: () => Promise<R | undefined>,
  /** Where it has just been loaded. */
  known?: R,
): Promise<R> {
  for (let present = known ?? (await load()); present; present = await load()) {
    edited.catchUp?.(present);
    const isDisputed = edited.written.haveCollidedWith(present);
    if (isDisputed && !(await mayReplaceTexts())) throw new AlreadyTold("Another text stays");
    edited.written.insist(present);
    if (!isDisputed) return present;
  }
  void inject(NotificationFactory).gone();
  throw new AlreadyTold("The record is gone");
}

/** Asks whoever saves a text that has been rewritten meanwhile, by somebody else or in another window. */
export function mayReplaceTexts(): Promise<boolean> {
  return inject(NotificationFactory).interruptedBy(async () => {
    const answer = await inject(VlPopupService).confirm(
      t("common.popup.title.text_changed_meanwhile"),
      t("common.popup.body.text_changed_meanwhile"),
      t("common.button.save_my_text"),
    );
    return Boolean(answer);
  });
}
