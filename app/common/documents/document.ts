import type { LanguageContainer } from "@/base/language/vl-language.service";

type Id = string;

/** What a stored file belongs to. Files of messages have an empty kind. */
export type OwnerKind =
  "" | "event" | "article" | "task" | "form" | "campaign" | "survey" | "dispatch_mapping";

/** A stored file as the back end knows it. */
export interface DocumentMetadata extends DocumentFlags {
  galleryId: Id;
  filename: string;
  mimeType: string;
  /** In bytes. */
  contentSize: number;
  uploadAt: string;
  /** Who uploaded it: the back end fills one of the two. */
  userId?: Id;
  uploadBy?: Id;
  type: OwnerKind;

  groupId?: Id;
  channelId?: Id;
  articleId?: Id;
  taskId?: Id;
  templateId?: Id;
  formId?: Id;
  itemId?: Id;
  /** The way to what it belongs to: group, event; channel, article; template, form, item. */
  firstLevelKey?: Id;
  secondLevelKey?: Id;
  thirdLevelKey?: Id;
  /** Missing for chats. */
  firstLevelName?: LanguageContainer;
  secondLevelName?: LanguageContainer;

  /** Searches and lists of all documents have the flags here only. */
  meta?: DocumentFlags & { documentProtected?: boolean };
  reads?: DocumentRead[];
  markedAsTrash?: boolean;
  virusFound?: boolean;
  /** Its record could not be loaded: only its ids are known. */
  loadingDocumentError?: boolean;
  /** Of pictures, in pixels. */
  width?: number;
  height?: number;
}

export const uploaderOf = ({ userId, uploadBy }: DocumentMetadata) => userId || uploadBy;

export interface DocumentFlags {
  /** Readers are asked to open it. */
  important?: boolean;
  /** The asking is still in force. */
  active?: boolean;
  currentUserRead?: boolean;
  comment?: string;
  /** Until then it should be opened. */
  dueDate?: string;
  reminders?: DocumentReminder[];
}

interface DocumentReminder {
  /** How long before the due date, "48". */
  hours: string;
}

export interface DocumentRead {
  userId: Id;
  /** Somebody else has marked it as read for this person. */
  byUserId?: Id;
}
