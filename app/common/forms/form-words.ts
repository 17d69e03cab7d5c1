import { t, type TextKey } from "@/base/language/texts";
import { inject } from "@/registry";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";
import type { FlowState, FormInstance, FormReminder, FormSending, FormType } from "./form";

/** Of what waits for somebody. */
export const WAITING_FORMS: Record<FormType, TextKey> = {
  form: "dashboard.label.forms_to_process",
  campaign: "dashboard.label.campaigns_to_confirm",
  survey: "dashboard.label.surveys_to_fill",
};

const STATES: Partial<Record<FlowState, TextKey>> = {
  L1: "form-view-answers.label.in_process",
  L2: "form-view-answers.label.in_process",
  CONFIRM: "form-view-answers.label.completed",
  CANCEL: "form-view-answers.label.rejected",
};

/** How far a form has got. A draft has no word for it. */
export function stateText({ flowState }: Pick<FormInstance, "flowState">): string {
  const key = STATES[flowState];
  return key ? t(key) : "";
}

/** What whoever has it is asked to do. */
export function requestText({ type, reminder }: Pick<FormInstance, "type" | "reminder">): string {
  if (type === "form") return t("form-instance-list.label.form_please_process");
  const date = writeDeadline(reminder);
  if (type === "campaign") {
    return date
      ? t("form-instance-list.label.campaign_please_confirm_until", { date })
      : t("form-instance-list.label.campaign_please_confirm");
  }
  return date
    ? t("form-instance-list.label.survey_please_fill_in_until", { date })
    : t("form-instance-list.label.survey_please_fill_in");
}

/** Whether a campaign or survey still takes answers, and until when. Without a deadline there is nothing to say. */
export function courseText({ closed, reminder }: FormSending): string {
  if (closed) return t("form-instance-list.label.stopped");
  const date = writeDeadline(reminder);
  return date ? t("form-instance-list.label.deadline_until", { date }) : "";
}

function writeDeadline(reminder?: FormReminder): string | undefined {
  const limit = reminder?.responseDateTimeLimit;
  return limit && inject(VlDateFormatService).format(limit, "ddd, Do MMM LT");
}
