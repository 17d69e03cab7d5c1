import type { DocumentUploadMeta } from "@/common/files/upload.service";

type Id = string;

/** A message of a group or chat, as the back end knows it. It is never changed, only replaced. */
export interface Message {
  readonly id: Id;
  /** Who has written it. In news about another message, who has changed that one. */
  readonly userId: Id;
  /** Made by the device that has sent it, so that it is known again whichever way it comes back. */
  readonly cmId: string;
  /** In milliseconds. */
  readonly creationDate: number;
  readonly messageType: "TEXT" | "IMAGE" | "DOCUMENT" | "VOICE";
  /** The back end has written it, and its content is JSON. */
  readonly systemMessage: boolean;
  /** Rich text, or the gallery id of a picture, file or recording. */
  readonly content: string;
  readonly documentEmbeddedGalleryIds?: readonly Id[];
  readonly imageEmbeddedGalleryIds?: readonly Id[];
  readonly quote?: MessageQuote;
  readonly forward?: {
    readonly originatorUserId: Id;
    readonly originatorCreateAt: number;
    /** What the forwarding person has added. */
    readonly content: string;
  };
  /** Who has reacted, by emoji. */
  readonly userReactionTypesDetails?: Readonly<Record<string, readonly { userId: Id }[]>>;
  readonly lastEditedDate?: number;
  /** The language that it was found to be in. */
  readonly languageScore?: { readonly isoCode639_1: string };
}

export type MessageQuote = Pick<
  Message,
  | "id"
  | "userId"
  | "content"
  | "messageType"
  | "documentEmbeddedGalleryIds"
  | "imageEmbeddedGalleryIds"
>;

/** With what this device knows of it beside that. */
export interface ChatMessage extends Message {
  /** Only of the person's own messages, and of those that are being deleted. */
  readonly state?: "error" | "sending" | "sent" | "deleting";
  /** The recording or picture itself, until the back end has it. */
  readonly localFile?: File;
  /** What the back end is told of that file. */
  readonly localFileMeta?: DocumentUploadMeta;
}

const UNSAVED = "temp_id_";

export const unsavedId = (cmId: string): string => UNSAVED + cmId;
export const isUnsaved = ({ id }: Pick<Message, "id">): boolean => id.startsWith(UNSAVED);

export const isEdited = ({ lastEditedDate, creationDate }: Message): boolean =>
  lastEditedDate !== undefined && lastEditedDate !== creationDate;

/** Pictures stand beside words, or are all that there is. */
export const pictureIdsOf = (message: MessageQuote): readonly Id[] =>
  message.messageType === "IMAGE" ? [message.content] : (message.imageEmbeddedGalleryIds ?? []);

/** Its pictures, documents and recording. */
export const fileIdsOf = (message: MessageQuote): readonly Id[] =>
  message.messageType === "TEXT"
    ? [...(message.imageEmbeddedGalleryIds ?? []), ...(message.documentEmbeddedGalleryIds ?? [])]
    : [message.content];
