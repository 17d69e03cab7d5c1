/*
 * Chooses the translated wording around a form from its type, flow, state and anonymity. Nothing
 * is kept between calls, so the texts follow the form that is passed in.
 */
import { t, type TextKey } from "@/base/language/texts";
import type { FormInstance } from "@/common/forms/form";
import { waitsForMe } from "@/common/forms/form-history";
import { asksForRecipients } from "@/common/forms/form-steps.service";

/** What the button says that sends a form on, or completes it. */
export function stepText(form: FormInstance): string {
  const { type, flowType, flowState, anonymous } = form;
  const isNew = flowState === "INIT";
  // In every state after INIT, the setting for L1 counts.
  const isAnonymous = isNew ? anonymous.INIT : anonymous.L1;
  const isHalfway = type === "form" && flowType === "LEVEL_TWO" && flowState === "L1";
  if (isHalfway && !isAnonymous && !asksForRecipients(form)) {
    return t("form-view-questions.label.form.complete_next_step");
  }
  const deed = isNew ? "send" : "complete";
  // Asking for recipients goes before the state. A new anonymous survey that doesn't ask gives
  // "form-view-questions.label.survey.send_anonymous".
  const what = asksForRecipients(form) ? "next" : deed;
  const ending = isAnonymous ? "_anonymous" : "";
  // The cast hides a missing text from the type check: a new type needs its keys for each deed and
  // ending.
  return t(`form-view-questions.label.${type}.${what}${ending}` as TextKey);
}

/** What people should know before they write: who reads it, and who comes after them. */
export function notesOn(form: FormInstance): { title: string; text: string }[] {
  const { type, flowType, flowState, anonymous } = form;
  const notes: { title: string; text: string }[] = [];
  if (type === "form" && flowType === "LEVEL_TWO" && waitsForMe(form)) {
    const isFirst = flowState === "L1";
    notes.push({
      title: t("form-template-settings.label.two-stage-process"),
      text: isFirst
        ? t("form-view-questions.helptext.l2_step_1_of_2")
        : t("form-view-questions.helptext.l2_step_2_of_2"),
    });
  }
  const note = (name: string) => ({
    title: t(`form-view-questions.helptext.title.${name}` as TextKey),
    text: t(`form-view-questions.helptext.body.${name}` as TextKey),
  });
  if (flowState === "INIT" && anonymous.INIT) notes.push(note(`${type}_will_be_sent_anonymous`));
  // A new survey can get two notes, as its sending and its answers are made anonymous separately.
  if (type === "survey" && anonymous.L1) {
    if (flowState === "INIT") notes.push(note("survey_will_be_answered_anonymous"));
    if (flowState === "L1") notes.push(note("survey_your_answer_is_anonymous"));
  }
  return notes;
}
