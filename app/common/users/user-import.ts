import type { LanguageContainer } from "@/base/language/vl-language.service";

/** People as a spreadsheet has brought them, or is to take them. */
export interface UserImport {
  id: string;
  filename: string;
  state: UserImportState;
  lastModified: string | number;
  countTotal: number;
  countCreated: number;
  countInvited: number;
  countUpdated: number;
  countActivated: number;
  countDeactivated: number;
  countDeleted: number;
  countError: number;
  /** One a column, in order. Lists of imports may come without these and the records. */
  definitions: ImportFieldDefinition[];
  records: ImportRecord[];
}

export type UserImportState =
  | "DRAFT"
  | `${"" | "DONE_"}RUN_WITHOUT_INVITATION`
  | `${"" | "DONE_"}RUN_INVITATION`
  | "DONE_RUN_WITH_INVITATION"
  | "ERROR"
  | "CANCEL";

/** What becomes of a column. */
export interface ImportFieldDefinition {
  /** The place of the column, from 0. */
  fieldId: number;
  fieldName: string;
  type: ImportFieldType;
  /** Of a profile field. */
  customFieldId?: string;
  refId?: boolean;
  multiAttributeMappings?: ValueMapping[];
}

export type ImportFieldType =
  | "NO_MAPPING"
  | "ID"
  | "ACTION"
  | "LANGUAGE"
  | "LOGIN_EMAIL_ADDRESS"
  | "LOGIN_MOBILE_PHONE_NUMBER"
  | "FIRSTNAME"
  | "LASTNAME"
  | "CUSTOM_FIELD"
  /** Only in exports. */
  | "CREATED_DATE";

/** Which value of a profile field a text in the file means. */
export interface ValueMapping {
  original: string;
  /** Empty where the text is not to be imported, missing where nobody has chosen yet. */
  id?: string;
}

export interface ImportCell {
  /** The place of the column, as text. */
  fieldId: string;
  value: string;
}

/** One row. After a run it says what came of it. */
export interface ImportRecord {
  /** Without empty cells. */
  data: ImportCell[];
  /** With which the person registers. */
  code?: string;
  state?: string;
  errors?: { fieldNames?: LanguageContainer; value: string }[];
}

export type ImportAction = "RUN" | "RUN_AND_INVITE" | "INVITE" | "CANCEL";

/** What an export holds: the columns are the choice of the back end. */
export interface UserExportData {
  definitions: Omit<ImportFieldDefinition, "fieldName">[];
  records: ExportRecord[];
}

export interface ExportRecord {
  data: ImportCell[];
  userState: string;
  userEnabled: boolean;
  userInvitationSent: boolean;
  userInvitationCode: string;
  userRole: string;
}
