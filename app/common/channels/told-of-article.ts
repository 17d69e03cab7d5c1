import { t, type TextKey } from "@/base/language/texts";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

const GONE: [TextKey, TextKey] = [
  "mynotifications.notification.body.post_not_available_anymore",
  "mynotifications.notification.title.post_not_available_anymore",
];

/**
 * Hands on the answer to what somebody wants to do with a post, and tells of a failure. Posts are withdrawn
 * also while somebody reads or changes them: then there is nothing to try again.
 */
export const toldOfArticle = <T>(
  textOfFailure: string,
  answer: Promise<T>,
  words: [TextKey, TextKey],
): Promise<T> => inject(ServerErrorService).told(textOfFailure, answer, words, GONE);

/** For whoever only wants to read it. */
export function sayArticleIsGone(): void {
  const [body, title] = GONE;
  void inject(VlPopupService).alert(t(title), t(body), t("common.button.ok_got_it"));
}
