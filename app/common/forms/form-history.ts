import type { FlowState, FormInstance } from "./form";

/** Who has done something with a form, and when. */
export interface FormStep {
  at: string;
  /** Missing where nobody is to know. */
  userId?: string;
}

interface FormSteps {
  /** It was sent. */
  start?: FormStep;
  /** Of two who work on it, the first was ready. */
  l1?: FormStep;
  /** It is completed or rejected. */
  done?: FormStep;
  cancel?: FormStep;
}

/** The signed-in person is the one who works on it now. */
export const waitsForMe = ({ flowState, assignedToMe }: FormInstance): boolean =>
  assignedToMe && (flowState === "L1" || flowState === "L2");

/** By whom it was sent, and when. What leaves the app by mail is sent and done at once. */
export function sendingOf(form: FormInstance): FormStep | undefined {
  const { start, done } = stepsOf(form);
  return form.flowType === "LEVEL_ZERO" ? done : start;
}

/** The way that a form has taken. Where it went the same way twice, the last time counts. */
export function stepsOf({ flowType, histories }: FormInstance): FormSteps {
  const find = (isMeant: (from: FlowState | undefined, to: FlowState) => boolean) => {
    const entry = histories?.findLast(({ from, to }) => isMeant(from, to));
    return entry && { at: entry.createdAt, userId: entry.userId };
  };
  return {
    start: find((from, to) => from === "INIT" && to === "L1"),
    l1:
      flowType === "LEVEL_TWO"
        ? find((from, to) => from === "L1" && (to === "L2" || to === "CANCEL"))
        : undefined,
    done: find((_, to) => to === "CONFIRM" || to === "CANCEL"),
    cancel: find((_, to) => to === "CANCEL"),
  };
}
