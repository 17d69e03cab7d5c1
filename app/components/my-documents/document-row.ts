/*
 * Turns the metadata of one document into a table row, with labels in the current language, an
 * icon and flags. The type picks the kind, which gives icon and titles; a type without a kind
 * shows its own name instead. Chats share their type with groups and are told apart by the missing
 * owner name. The list of new entries is shared by all rows of a table and shrinks as rows take
 * their marks from it.
 */
import {
  mdiAccountMultipleOutline,
  mdiBullhornOutline,
  mdiCalendarMonthOutline,
  mdiFileDocumentOutline,
  mdiForumOutline,
} from "@quasar/extras/mdi-v7";
import { colon } from "@/base/language/colon";
import { t, type TextKey } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import type { DocumentMetadata, OwnerKind } from "@/common/documents/document";
import { flagsOf } from "@/common/documents/document-facts";
import { FORM_ICONS } from "@/common/forms/form-icons";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { inject } from "@/registry";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";

/** A file in the table of all that have reached a person, with what that says of it. */
export interface DocumentRow {
  id: string;
  document: DocumentMetadata;
  filename: string;
  uploadAtDate: string;
  typeTitle: string;
  /**
   * Missing for types that have no kind.
   */
  typeIcon?: string;
  /**
   * The name of the chat, or of whatever the document belongs to.
   */
  typeName: string;
  details: string;
  isImportant: boolean;
  isUnread: boolean;
  /** It was delivered to the person alone, and not seen yet. */
  isNew: boolean;
}

interface Kind {
  icon: string;
  /**
   * Shown together, with a slash between them.
   */
  titles: TextKey[];
  /** Stands before the name of what is inside. */
  detail?: TextKey;
}

const KINDS: Partial<Record<OwnerKind, Kind>> = {
  "": { icon: mdiAccountMultipleOutline, titles: ["common.label.group"] },
  article: {
    icon: mdiBullhornOutline,
    titles: ["common.label.channel"],
    detail: "common.label.post",
  },
  event: {
    icon: mdiCalendarMonthOutline,
    titles: ["common.label.group", "common.label.event"],
    detail: "common.label.event",
  },
  form: { icon: FORM_ICONS.form, titles: ["common.label.form"] },
  campaign: { icon: FORM_ICONS.campaign, titles: ["common.label.campaign"] },
  survey: { icon: FORM_ICONS.survey, titles: ["common.label.survey"] },
  dispatch_mapping: { icon: mdiFileDocumentOutline, titles: ["common.label.personal_document"] },
};
/**
 * Not part of KINDS, because its type is already taken there by groups.
 */
const CHAT: Kind = { icon: mdiForumOutline, titles: ["common.label.chat"] };

/** Each new entry marks one row: its id is taken from `newEntries`. */
export function documentRow(document: DocumentMetadata, newEntries: string[]): DocumentRow {
  const { galleryId, filename, type, uploadAt, meta, thirdLevelKey, firstLevelKey } = document;
  // The row is built all the same. The log names only the missing field, and galleryId where both
  // are missing.
  if (!filename || !galleryId) {
    // What it is called is nobody's business but the person's.
    vlRemoteLogger.error(`Document entry without value: ${galleryId ? "filename" : "galleryId"}`);
  }
  const language = inject(VlLanguageService);
  const [owner, inside] = [document.firstLevelName, document.secondLevelName].map((names) =>
    language.getLanguageContentViaContainer(names),
  );
  const isChat = type === "" && !owner;
  const kind = isChat ? CHAT : KINDS[type];
  // The group may not be in the cache; the row then shows the general word for a chat as its name.
  const chat = isChat && inject(GroupCacheService).getGroupWrapper(firstLevelKey ?? "");
  const { important, currentUserRead } = flagsOf(document);
  // The first document with a matching key takes the entry. With ["e1"] and two documents of key
  // e1, the first row is new and the second is not. The rows must therefore be made in order from
  // one array, and that array must be a copy, since it is changed here.
  const place = meta && thirdLevelKey ? newEntries.indexOf(thirdLevelKey) : -1;
  if (place >= 0) newEntries.splice(place, 1);
  // The detail label appears only together with a name: both are joined by a colon, and without a
  // name the text is empty. A document without meta is neither unread nor new.
  return {
    id: galleryId,
    document,
    filename: filename ?? "",
    uploadAtDate: uploadAt ? inject(VlDateFormatService).formatDateSortable(uploadAt) : "",
    typeTitle: kind ? kind.titles.map((title) => t(title)).join(" / ") : type,
    typeIcon: kind?.icon,
    typeName: isChat ? (chat ? chat.displayName : t("common.label.chat")) : (owner ?? ""),
    details: [inside && kind?.detail && t(kind.detail), inside].filter(Boolean).join(`${colon()} `),
    isImportant: Boolean(important),
    isUnread: Boolean(meta && !currentUserRead),
    isNew: place >= 0,
  };
}
