import { t, type TextKey } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { getTextWithoutHtmlTags } from "@/base/utils/plain-text";
import type { FormFieldConfig, FormInstance } from "@/common/forms/form";
import { waitsForMe } from "@/common/forms/form-history";
import { textOf, writeAnswer } from "@/common/forms/questions/question-types";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { offerToCopy } from "@/ui/popup/words-to-copy";

/** Why the back end takes a form no more. Of one that is refused for another reason, that says nothing. */
type Refusal = "closed" | "sent" | "processed" | "gone" | "refused";

const TITLES: Record<Refusal, TextKey> = {
  closed: "form-view-questions.popup.title.already_closed",
  sent: "form-view-answers.popup.title.already_sent",
  processed: "form-view-answers.popup.title.already_processed",
  gone: "form-view-questions.popup.title.form_template_does_not_exist_anymore",
  refused: "form-view-questions.popup.title.words_not_saved",
};

/** Whoever has it still could answer, if the sending were open; a draft, if its template were there. */
export function whyRefused(present: FormInstance | undefined): Refusal {
  if (!present || present.flowState === "INIT") return "gone";
  if (waitsForMe(present)) return "closed";
  // Of several whom it waited for, somebody else was first. Who has answered a survey may be nobody's business.
  const last = present.histories?.at(-1)?.userId;
  return last && last !== inject(UserService).getUserId() ? "processed" : "sent";
}

/** What somebody has written, in the words of the form. */
export function wordsOf(
  { title, description }: Partial<FormInstance>,
  questions: FormFieldConfig[],
): string {
  const message = [title, description].flatMap((texts) => Object.values(texts ?? {}));
  const answers = questions.map((question) => {
    const answer = writeAnswer(question);
    return answer && `${textOf(question.title)}\n${answer}`;
  });
  return [...message.map((text) => getTextWithoutHtmlTags(text ?? "")), ...answers]
    .filter(Boolean)
    .join("\n\n");
}

/** Says what has become of the form. What didn't get into it can be copied. */
export function tellRefusal(reason: Refusal, words: string): void {
  const notifications = inject(NotificationFactory);
  const title = t(TITLES[reason]);
  // When its last answer got lost, it may have been sent from here.
  const whyGone = t("form-view-questions.popup.body.form_template_does_not_exist_anymore");
  const notSaved = t("form-view-questions.popup.body.words_not_saved");
  if (words) return void offerToCopy(title, reason === "gone" ? whyGone : notSaved, words);
  if (reason === "sent") notifications.successWithLongShowTime(title);
  if (reason === "processed") notifications.info(title);
  if (reason === "closed") void notifications.error("", title);
  if (reason === "gone") void notifications.error(whyGone, title);
}
