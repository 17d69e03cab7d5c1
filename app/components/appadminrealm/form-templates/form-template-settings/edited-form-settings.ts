/*
 * Holds the settings of a form template while they are edited and turns them back into what is
 * stored. complete fills the gaps in a copy of the template, and again after each change of the
 * flow type; finished takes out what stayed empty or belongs to another flow. In between, the
 * draft may hold lists for steps that its flow does not use, so the flow type decides what counts.
 */
import { type LanguageContainer, VlLanguageService } from "@/base/language/vl-language.service";
import { EditedRecord } from "@/base/records/edited-record";
import { plain } from "@/base/storage/stored-entry";
import type {
  DesignedTemplate,
  FlowType,
  FormRecipient,
  FormRecipients,
} from "@/common/forms/form";
import { newClientId } from "@/common/forms/new-template";
import {
  completeRestriction,
  type Restriction,
  type StoredRestriction,
} from "@/common/users/restriction";
import { inject } from "@/registry";
import { EditedLanguages } from "@/ui/language/edited-languages";

export type Step = keyof FormRecipients;

/** Those who get a form together. */
export interface RecipientList extends FormRecipient {
  restriction: Restriction;
}

/** Tells lists apart on the screen, also those that the back end does not know yet. */
export const keyOf = ({ id, notPersistedClientId }: RecipientList) => id ?? notPersistedClientId;

/** All that can be filled in is there. */
interface CompleteTemplate extends DesignedTemplate {
  selectRestriction: Restriction;
  startRestriction: Restriction;
  recipients: Partial<Record<Step, RecipientList[]>>;
}

const DAY = 86_400;

/** How a template runs, while somebody sets it. */
export class EditedFormSettings extends EditedRecord<CompleteTemplate> {
  readonly languages = new EditedLanguages(() => {
    const { L1, L2, CONFIRM, CANCEL } = this.draft.stateMessages;
    return [L1, L2, CONFIRM, CANCEL];
  });

  constructor(template: DesignedTemplate) {
    // complete works in place, so the clone keeps the caller's template untouched. It runs before
    // the record gets the template, which is why the added lists and texts are no change.
    super(complete(structuredClone(plain(template))));
  }

  get flowType(): FlowType {
    return this.draft.flowType;
  }

  /** The lists of the former type stay until the settings are done. */
  set flowType(flowType: FlowType) {
    this.draft.flowType = flowType;
    // The new flow may need lists that are absent: LEVEL_TWO wants L2, and LEVEL_ZERO an address
    // in CONFIRM.
    complete(this.draft);
  }

  get isByMail(): boolean {
    return this.draft.flowType === "LEVEL_ZERO";
  }

  /** How long a person has to wait until the next form. */
  get days(): number {
    // Stored in seconds: 172800 reads as 2 days, and a missing value as 0.
    return (this.draft.config.waitSecondsBeforeNextRunPerUser ?? 0) / DAY;
  }

  set days(days: number) {
    this.draft.config.waitSecondsBeforeNextRunPerUser = days * DAY;
  }

  /** The sender hears of the end, whichever it is. */
  tellSender(by: "push" | "email", isOn: boolean): void {
    const { CONFIRM, CANCEL } = this.draft.notifications;
    for (const notifications of [CONFIRM, CANCEL]) {
      notifications[by] = isOn;
      // The badge goes along with push; switching email leaves it alone.
      if (by === "push") notifications.badge = isOn;
    }
  }

  tellRecipients(step: "L1" | "L2", isOn: boolean): void {
    Object.assign(this.draft.notifications[step], { push: isOn, badge: isOn });
  }

  listsOf(step: Step): RecipientList[] {
    // For a missing step this is a new array that the draft does not know. Adding to it would be
    // lost, so addList and removeList assign a whole list instead.
    return this.draft.recipients[step] ?? [];
  }

  addList(step: Step): void {
    this.draft.recipients[step] = [...this.listsOf(step), newList(this.isByMail)];
  }

  nameList(list: RecipientList, title?: LanguageContainer): void {
    list.title = title;
  }

  removeList(step: Step, list: RecipientList): void {
    // Compares by identity, so it takes the very object from listsOf; a copy would remove nothing.
    this.draft.recipients[step] = this.listsOf(step).filter((other) => other !== list);
  }

  /** Visitors choose nobody: without an account, a form goes to one list. Answers what is in the way. */
  get publicObstacle(): "too many lists" | "nobody" | undefined {
    if (!this.draft.config.activeInPublicArea || this.isByMail) return undefined;
    const lists = this.listsOf("L1");
    if (lists.length > 1) return "too many lists";
    // At most one list is left here. With no list at all, every answers true, and that counts as
    // nobody, too.
    return lists.every(({ restriction }) => isEmpty(restriction)) ? "nobody" : undefined;
  }

  /** As it is stored: without what was only there to be filled in. */
  get finished(): DesignedTemplate {
    const template = this.takeCopy();
    for (const text of Object.values(template.stateMessages)) {
      // Each message gets an entry for every language in use, empty where nothing was written.
      for (const language of this.languages.all) text[language] ??= "";
    }
    // Sent by mail, a form is stored as not anonymous in all three states, whatever the draft
    // says.
    const isByMail = this.isByMail && template.type === "form";
    return {
      ...template,
      selectRestriction: toStore(template.selectRestriction),
      startRestriction: toStore(template.startRestriction),
      recipients: recipientsToStore(template),
      ...(isByMail && { anonymous: { INIT: false, L1: false, L2: false } }),
    };
  }
}

function complete(template: DesignedTemplate): CompleteTemplate {
  const { flowType, items, stateMessages } = template;
  const isByMail = flowType === "LEVEL_ZERO";
  const known = (template.recipients ?? {}) as Partial<Record<Step, RecipientList[]>>;
  // This copies the outer object alone. The lists are still those of the template and are changed
  // in place below.
  const recipients = { ...known };
  // Lists that exist are kept, so a second call adds just what the new flow lacks. A step emptied
  // by removeList holds [] and stays empty.
  if (!isByMail) recipients.L1 ??= [newList()];
  if (flowType === "LEVEL_TWO") recipients.L2 ??= [newList()];
  recipients.CONFIRM ??= [newList()];
  for (const { restriction } of Object.values(recipients).flat()) completeRestriction(restriction);
  // The blank address gives the screen a field to fill in. isEmpty ignores it, so it does not keep
  // a list from being dropped.
  if (isByMail) {
    for (const { restriction } of recipients.CONFIRM) {
      if (!restriction.emails?.length) restriction.emails = [""];
    }
  }
  // Whoever works on it second has to see what was asked.
  if (flowType === "LEVEL_TWO") {
    // Going back to another flow does not undo this: L2 stays among the readers.
    for (const item of items) if (!item.readable.includes("L2")) item.readable.push("L2");
  }
  // L1 speaks for all messages: only if it has no language yet do they get the current one.
  if (Object.keys(stateMessages.L1).length === 0) {
    const language = inject(VlLanguageService).getLanguage();
    for (const text of Object.values(stateMessages)) text[language] ??= "";
  }
  // The same object comes back, now completed. The setter of flowType relies on that, as it
  // ignores the result.
  return Object.assign(template, {
    selectRestriction: completeRestriction(template.selectRestriction),
    startRestriction: completeRestriction(template.startRestriction),
    recipients,
  });
}

function newList(isByMail = false): RecipientList {
  const restriction = { userIds: [], userGroupIds: [], emails: isByMail ? [""] : [] };
  return { notPersistedClientId: newClientId(), restriction };
}

const isEmpty = ({ userIds, userGroupIds, emails = [] }: Restriction) =>
  userIds.length + userGroupIds.length + emails.filter(Boolean).length === 0;

/** The back end takes an empty list for nobody, and none for everybody. */
function toStore({ userIds, userGroupIds }: Restriction): StoredRestriction {
  // Nobody at all gives null as a whole, otherwise just the empty half becomes null: one user "me"
  // gives userIds ["me"] and userGroupIds null.
  if (userIds.length + userGroupIds.length === 0) return null;
  const orNone = (ids: string[]) => (ids.length > 0 ? ids : null);
  return { userIds: orNone(userIds), userGroupIds: orNone(userGroupIds) } as StoredRestriction;
}

function recipientsToStore({ flowType, recipients }: CompleteTemplate): FormRecipients | null {
  const isByMail = flowType === "LEVEL_ZERO";
  // Says which steps the flow uses. Lists left over from another flow stay in the draft but are
  // not stored.
  const steps: [Step, boolean][] = [
    ["L1", !isByMail],
    ["L2", flowType === "LEVEL_TWO"],
    ["CONFIRM", true],
  ];
  const stored: FormRecipients = {};
  for (const [step, isUsed] of steps) {
    // Addresses have to go before the filter: outside the mail flow, a CONFIRM list with nothing
    // but addresses is then empty and drops out.
    const lists = (recipients[step] ?? [])
      .map((list) => (step === "CONFIRM" && !isByMail ? withoutMail(list) : list))
      .filter(({ restriction }) => !isEmpty(restriction));
    if (isUsed && lists.length > 0) stored[step] = lists;
  }
  return Object.keys(stored).length > 0 ? stored : null;
}

/**
 * Leaves out the title as well. List and restriction are copied, so the objects passed in keep
 * their addresses.
 */
const withoutMail = ({ title: _title, ...list }: RecipientList): RecipientList => ({
  ...list,
  restriction: { ...list.restriction, emails: [] },
});
