import type { DocumentMetadata, OwnerKind } from "./document";

/** A form of a template, or one of its items; a file may belong to any of the three. */
export interface FormReference {
  templateId: string;
  formId?: string;
  itemId?: string;
}

interface CalendarEntryReference {
  calendarId: string;
  entryId: string;
}

/** Where a new file is to go. */
export type UploadTarget =
  | { refType: "refTypeForm"; refId: FormReference }
  | { refType: "refTypeCalendarEntry"; refId: CalendarEntryReference }
  | {
      refType:
        | "refTypeGroupMessage"
        | "refTypeGroupEvent"
        | "refTypeTask"
        | "refTypeChannel"
        | "refTypeChannelArticleComment"
        | "refTypeDispatchMapping";
      refId: string;
    };

type DocumentRefType = UploadTarget["refType"];

/** What says whose file it is: all that its addresses are made of. */
export type DocumentKey = Pick<DocumentMetadata, "galleryId" | "type"> &
  Partial<
    Pick<
      DocumentMetadata,
      | "firstLevelKey"
      | "secondLevelKey"
      | "thirdLevelKey"
      | "groupId"
      | "channelId"
      | "taskId"
      | "templateId"
      | "formId"
      | "itemId"
    >
  >;

const REF_TYPES: Record<OwnerKind, DocumentRefType> = {
  "": "refTypeGroupMessage",
  event: "refTypeGroupEvent",
  article: "refTypeChannel",
  task: "refTypeTask",
  form: "refTypeForm",
  campaign: "refTypeForm",
  survey: "refTypeForm",
  dispatch_mapping: "refTypeDispatchMapping",
};

export function getRefType({ type }: Pick<DocumentKey, "type">): DocumentRefType {
  const refType = REF_TYPES[type];
  if (!refType) throw new Error(`DocumentCacheService: Unknown document type ${type}`);
  return refType;
}

/** For files of groups and chats. */
export function groupOf({ groupId, firstLevelKey }: DocumentKey): string {
  return (groupId ?? firstLevelKey)!;
}

/** What the file belongs to: a group, channel or task, or a place in a form. */
export function getRefId(document: DocumentKey): string | FormReference {
  const { firstLevelKey, secondLevelKey, thirdLevelKey } = document;
  const { groupId, channelId, taskId, templateId, formId, itemId } = document;
  if (firstLevelKey) {
    if (getRefType(document) !== "refTypeForm") return firstLevelKey;
    return { templateId: firstLevelKey, formId: secondLevelKey, itemId: thirdLevelKey };
  }
  // Some personal documents name their dispatch, and not its kind.
  const dispatchId = document.type === "dispatch_mapping" ? secondLevelKey : undefined;
  const id = groupId || channelId || taskId || dispatchId;
  if (id) return id;
  if (templateId) return { templateId, formId, itemId };
  // A log need not know what somebody has got.
  throw new Error(`DocumentCacheService: Unknown document ${document.galleryId}`);
}
