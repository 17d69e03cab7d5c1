import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { linesOf } from "@/common/rich-text/lines-of";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { offerToCopy } from "@/ui/popup/words-to-copy";
import { DraftsService } from "./drafts.service";

/** Nobody comes back to a group that is gone: what was being written there can be copied. */
export async function offerDraftOf(groupId: string, groupName: string): Promise<void> {
  appEvents.emit("changes:wanted");
  const draft = inject(DraftsService).of(groupId);
  const words = linesOf(draft.message.messageContent);
  if (!words) return;
  // Else a notice of the same lies over the words.
  inject(NotificationFactory).hide();
  const why = t("group.notification.not_available");
  const notSent = t("form-view-questions.popup.body.words_not_saved");
  await offerToCopy(groupName, `${why} ${notSent}`, words);
  draft.change({ messageContent: "", quoteMessage: undefined, addedDocuments: undefined });
}
