import type {
  FlowState,
  FormInstance,
  FormSending,
  FormTemplate,
} from "../../app/common/forms/form";
import type { Restriction } from "../../app/common/users/restriction";

export interface KeptTemplate {
  tenantKey: string;
  template: FormTemplate;
  favoriteOf: Set<string>;
}

export interface KeptForm {
  tenantKey: string;
  form: FormInstance;
  /** Missing for visitors. */
  senderId?: string;
  /** Who has it now. */
  assigneeIds: Set<string>;
}

export interface KeptSending {
  tenantKey: string;
  /** Also where nobody is to know. */
  senderId: string;
  sending: Omit<FormSending, "statistic" | "currentUserHasPermissionToExport">;
  /** Who has got it, and where each stands. */
  states: Map<
    string,
    { state: keyof Required<FormSending>["statistic"]; times: Partial<Record<string, string>> }
  >;
  /** Who may follow it beside the sender. */
  followers?: Partial<Restriction>;
}

/** Why a call is refused. */
export class Refusal extends Error {
  constructor(readonly status: 400 | 403 | 404 | 409) {
    super("Refused");
  }
}

const DONE: FlowState[] = ["CONFIRM", "CANCEL"];

export const isDone = ({ flowState }: Pick<FormInstance, "flowState">) => DONE.includes(flowState);
