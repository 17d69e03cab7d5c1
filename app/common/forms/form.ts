import type { LanguageContainer } from "@/base/language/vl-language.service";
import type { Restriction, StoredRestriction } from "@/common/users/restriction";
import type { ReminderEntry } from "@/ui/reminders/reminder-entry";

type Id = string;

/** One person fills in a form, and others work on it. Campaigns and surveys go to many at once. */
export type FormType = "form" | "campaign" | "survey";

/** How often a form is handed on. "LEVEL_ZERO" leaves the app by mail. */
export type FlowType = "LEVEL_ZERO" | "LEVEL_ONE" | "LEVEL_TWO";

/** With whom a form is: the sender, the first and the second who work on it. Then it is done, or rejected. */
export type FlowState = "INIT" | "L1" | "L2" | "CONFIRM" | "CANCEL";

export type FormFieldType =
  | "TEXT"
  | "PARAGRAPH_TEXT"
  | "NUMBER"
  | "MULTIPLE_CHOICE"
  | "CHECKBOXES"
  | "DROP_DOWN"
  | "UPLOAD_DOCUMENT"
  | "UPLOAD_IMAGE"
  | "SCALE"
  | "GRID"
  | "DATE"
  | "TIME";

/** Until the back end has given an id, the app has one of its own. */
export interface Identified {
  id?: Id;
  notPersistedClientId?: number;
}

/** What a template and the forms made from it have in common. */
export interface FormContent {
  type: FormType;
  title: LanguageContainer;
  /** Rich text. */
  description: LanguageContainer;
  /** The pictures in the description, by language. */
  languagesDocumentEmbeddedGalleryIds: Record<string, Id[]>;
  config: FormTemplateConfig;
  flowType: FlowType;
  /** Who may get the form next. Of a step without lists, the sender chooses people. */
  recipients: FormRecipients | null;
  /** The questions, in order. */
  items: FormFieldConfig[];
  /** What the person reads when the form has got there. Without a text, the app has its own. */
  stateMessages: Record<Exclude<FlowState, "INIT">, LanguageContainer>;
  /** Whose name the others do not learn. */
  anonymous: Record<"INIT" | "L1" | "L2", boolean>;
  notifications: Record<Exclude<FlowState, "INIT">, FormNotifications>;
}

export type FormRecipients = Partial<Record<"L1" | "L2" | "CONFIRM", FormRecipient[]>>;

interface FormNotifications {
  push: boolean;
  email: boolean;
  badge: boolean;
}

export interface FormTemplate extends FormContent {
  id: Id;
  version: number;
  /** From 1: campaigns come first, then surveys, then forms. */
  position: number;
  /** Stored, and without meaning. */
  flowState: FlowState;
  published: boolean;
  /** Of the signed-in person. */
  favorite: boolean;
  /** Who may send it. */
  startRestriction: StoredRestriction;
  /** Who sees it. */
  selectRestriction: StoredRestriction;
  currentUserHasPermissionToStartProcess: boolean;
  currentUserHasPermissionToStartPreview: boolean;
  /** The person has sent it as often as it allows. */
  disabledForUser?: boolean;
  audits?: FormTemplateAudit[];
}

/** What the back end fills in by itself is still missing. */
export type NewFormTemplate = Omit<
  FormTemplate,
  | "id"
  | "version"
  | "position"
  | "favorite"
  | "currentUserHasPermissionToStartProcess"
  | "currentUserHasPermissionToStartPreview"
>;

/** A template while somebody designs it. The back end may not have it yet. */
export type DesignedTemplate = NewFormTemplate & Partial<FormTemplate>;

export interface FormTemplateConfig {
  activeInInternalArea: boolean;
  activeInPublicArea: boolean;
  anonymous: boolean;
  oncePerUser: boolean;
  waitSecondsBeforeNextRunPerUser?: number;
  /** The mail names the sender by id, and not by address or number. */
  levelZeroPseudoSender: boolean;
  /** It goes to many at once. */
  multiple: boolean;
  notRejectable?: boolean;
}

export interface FormRecipient extends Identified {
  title?: LanguageContainer;
  restriction: Partial<Restriction>;
}

/** A question and, in a form, its answer. */
export interface FormFieldConfig extends Identified, FormAnswer {
  index: number;
  type: FormFieldType;
  required: boolean;
  title: LanguageContainer;
  helpText: LanguageContainer;
  readable: FlowState[];
  writable: FlowState[];
  /** After it is done, only those see the answer who have seen it before. */
  filterReadableEnabled?: boolean;
  choices?: FormChoice[];
  /** People may write another answer than those to choose from. */
  hasOtherOption?: boolean;
  rows?: FormChoice[];
  columns?: FormChoice[];
  lowerBound?: number;
  upperBound?: number;
  lowerBoundString?: string;
  upperBoundString?: string;
  leftLabel?: LanguageContainer;
  rightLabel?: LanguageContainer;
}

/** Which of these a question uses hangs on its type. */
interface FormAnswer {
  /** A text, a number, a value of the scale, or the id of a choice. */
  value?: string | number | null;
  otherValue?: string | null;
  /** By the place of the choice, row or file: the id of a ticked choice, a cell, the id of a file. */
  values?: (Id | GridCell | null)[] | null;
  year?: number | null;
  /** From 0. */
  month?: number | null;
  day?: number | null;
  hour?: number | null;
  minute?: number | null;
}

export interface GridCell {
  rowId: Id;
  columnId: Id;
}

/** Something to choose, or a row or column of a grid. */
export interface FormChoice extends Identified {
  index: number;
  title: LanguageContainer;
}

/** A template that somebody fills in. */
export interface FormInstance extends FormContent {
  id: Id;
  templateId: Id;
  templateVersion: number;
  flowState: FlowState;
  /** The oldest comes first. */
  histories: FormHistoryEntry[];
  reminder?: FormReminder;
  /** Somebody has sent it to himself. */
  preview?: boolean;
  createdByMe: boolean;
  assignedToMe: boolean;
  /** The sending that it belongs to. */
  multipleRefId?: { id: Id };
}

export type NewForm = Omit<FormInstance, "id" | "histories" | "createdByMe" | "assignedToMe">;

export interface FormHistoryEntry {
  /** Missing where the form was made. */
  from?: FlowState;
  to: FlowState;
  /** Missing where nobody is to know. */
  userId?: Id;
  createdAt: string;
}

export interface FormReminder {
  responseDateTimeLimit: string;
  responseReminders?: ReminderEntry[];
}

/** A campaign or survey that was sent. */
export interface FormSending {
  refId: { id: Id };
  /** The form that it was made from. Badges of the sender name it. */
  formId: Id;
  templateId: Id;
  type: Exclude<FormType, "form">;
  title: LanguageContainer;
  description: LanguageContainer;
  items: FormFieldConfig[];
  preview: boolean;
  reminder?: FormReminder;
  /** It takes no more answers. */
  closed: boolean;
  sentAt: string;
  sentBy?: Id;
  anonymous: FormContent["anonymous"];
  /** Where each of the recipients stands. Only for those who may follow it. */
  statistic?: Record<"unread" | "read" | "inWork" | "confirm" | "cancel", Id[]>;
  currentUserHasPermissionToExport: boolean;
}

/** What can still be changed of it. Without a reminder, its deadline is gone. */
export type SentTexts = Pick<FormSending, "title" | "description" | "reminder">;

/** Who hands a form on to whom. */
export interface FormActionRequest {
  formId: Id;
  actionType: "FORWARD" | "ACCEPT" | "ABORT";
  /** One of the lists of the step. */
  recipientIds?: [Id];
  /** Those whom the sender has chosen. */
  restriction?: { userIds: Id[]; userGroupIds?: Id[] };
  preview?: boolean;
}

/** What waits for the signed-in person. */
export interface FormAssignmentCount {
  formTemplateIds: Id[];
  campaignTemplateIds: Id[];
  surveyTemplateIds: Id[];
  formCount: number;
  campaignCount: number;
  surveyCount: number;
}

/** One change of a template. What was not changed is missing. */
export interface FormTemplateAudit {
  userId: Id;
  createdAt: string;
  title?: unknown;
  description?: unknown;
  selectRestriction?: Change<StoredRestriction>;
  startRestriction?: Change<StoredRestriction>;
  recipients?: Change<Pick<FormRecipients, "L1" | "L2">>;
}

interface Change<T> {
  previous?: T;
  current?: T;
}

/** All answers as a table: one column a question, and one a row of each grid. */
export interface FormExportData {
  definitions: FormExportColumn[];
  /** One a form. */
  records: { data: FormExportCell[] }[];
}

export interface FormExportColumn {
  column: string;
  type: FormExportType;
  itemId?: Id;
  rowId?: Id;
}

export interface FormExportCell {
  column: string;
  /** The id of a choice, a number such as "1,234.5", a moment, or how many files there are. */
  value?: string;
  values?: (Id | { formId: Id; galleryId: Id })[];
  otherValue?: string;
  /** Only of all forms of a template, whose questions may have changed since. */
  title?: LanguageContainer;
  titles?: Record<Id, LanguageContainer>;
  columnTitle?: LanguageContainer;
}

type Person = "USERID" | "LOGIN" | "USERNAME";

export type FormExportType =
  | FormFieldType
  | "STATE"
  | Person
  | `${Person}_${"SUBMITTER" | "PROCESSOR_1" | "PROCESSOR_2"}`
  | "SUBMISSION_DATE_SUBMITTER"
  | `PROCESS_DATE_PROCESSOR_${1 | 2}`
  | `STATE_${"UNREAD" | "READ" | "INWORK" | "CONFIRM" | "CANCEL"}`;
