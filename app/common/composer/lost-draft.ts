/*
 * Offers what is left in the draft of a group and then discards it, first the words, then the
 * recording. Each stays stored until its popup has been answered, and the second popup waits for
 * the first. A quote and added files go without a question.
 */
import { appEvents } from "@/base/events/app-events";
import { labelled } from "@/base/language/colon";
import { t } from "@/base/language/texts";
import { download } from "@/base/utils/download";
import { warnOnReloadPage } from "@/base/utils/leave-page";
import { linesOf } from "@/common/rich-text/lines-of";
import { toFile } from "@/device/device-file";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { offerToCopy } from "@/ui/popup/words-to-copy";
import { DraftsService } from "./drafts.service";
import { dropVoiceDraft, finishedVoiceDraftFor } from "./voice-drafts";

/** Nobody comes back to a group that is gone: what was being written or said there can be saved. */
export async function offerDraftOf(groupId: string, groupName: string): Promise<void> {
  await offerWords(groupId, groupName);
  await offerRecording(groupId, groupName);
}

async function offerWords(groupId: string, groupName: string): Promise<void> {
  // Comes before the draft is read, so that whatever a listener writes into it straight away is
  // among the words offered.
  appEvents.emit("changes:wanted");
  const draft = inject(DraftsService).of(groupId);
  const words = linesOf(draft.message.messageContent);
  if (words) {
    // Else a notice of the same lies over the words.
    inject(NotificationFactory).hide();
    const why = t("group.notification.not_available");
    const notSent = t("form-view-questions.popup.body.words_not_saved");
    await offerToCopy(groupName, `${why} ${notSent}`, words);
  }
  // Runs without words too, else a quote or files alone would stay behind. With all three empty,
  // `change` deletes the stored entry.
  draft.change({ messageContent: "", quoteMessage: undefined, addedDocuments: undefined });
}

async function offerRecording(groupId: string, groupName: string): Promise<void> {
  const recording = await finishedVoiceDraftFor(groupId);
  if (!recording) return;
  inject(NotificationFactory).hide();
  const stopWarning = warnOnReloadPage();
  const isWanted = await inject(VlPopupService).confirm(
    labelled(t("common.label.voicemessage"), groupName),
    t("group.notification.not_available"),
    t("common.button.download"),
    { cancelText: t("common.button.close"), isCaution: true, mustBeAnswered: true },
  );
  stopWarning();
  if (isWanted) await download(toFile(recording), recording.name);
  // Reached whether the download was wanted or not. If the download throws, the recording stays
  // stored.
  dropVoiceDraft(groupId);
}
