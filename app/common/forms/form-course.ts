import type { TextKey } from "@/base/language/texts";
import type { FormInstance } from "./form";
import { type FormStep, stepsOf } from "./form-history";
import { stateText } from "./form-words";

/** One station of a form: who has had it, and until when. */
export interface Station {
  label: TextKey;
  step: FormStep;
  /** Who it was, where the others do not learn his name. */
  namelessAs: TextKey;
}

interface FormCourse {
  /** Whoever works on it now does not learn who sent it, or nobody will learn who answers. */
  isAnonymous: boolean;
  stations: Station[];
  /** Campaigns and surveys have none: each of many has a form of his own. */
  status?: string;
}

const CREATED = {
  form: "form-view-answers.label.form_created",
  campaign: "form-view-answers.label.campaign_created",
  survey: "form-view-answers.label.survey_created",
} as const;

const COMPLETED = {
  form: "form-view-answers.label.completed_by",
  campaign: "form-view-answers.label.confirmed_by",
  survey: "form-view-answers.label.filled_by",
} as const;

/** The way of a form from hand to hand, as it is told to people. */
export function courseOf(form: FormInstance, hidesCreator = false): FormCourse {
  const { type, flowType, flowState, anonymous, config, createdByMe } = form;
  const { start, l1, done } = stepsOf(form);
  const isByMail = flowType === "LEVEL_ZERO";
  const isDone = flowState === "CONFIRM" || flowState === "CANCEL";
  const stations: Station[] = [];
  const add = (label: TextKey, step?: FormStep, namelessAs: TextKey = "common.label.anonymous") =>
    step && stations.push({ label, step, namelessAs });

  if (!hidesCreator && !isByMail && (start?.userId || type === "form")) {
    add(CREATED[type], start, createdByMe ? "common.label.by_you" : undefined);
  }
  if (isDone || flowState === "L2") add("form-view-answers.label.first_receiver", l1);
  if (isDone) add(isByMail ? CREATED.form : COMPLETED[type], done);
  return {
    isAnonymous:
      flowState === "L1" &&
      ((type === "form" && anonymous.INIT) || (type === "survey" && anonymous.L1)),
    stations,
    status: config.multiple ? undefined : stateText(form),
  };
}
