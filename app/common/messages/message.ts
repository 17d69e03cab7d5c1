type Id = string;

/** What somebody wrote or sent in a group or chat, or what the app tells there. */
export interface Message {
  id: Id;
  userId: Id;
  /** In milliseconds. */
  creationDate: number;
  messageType: "TEXT" | "IMAGE" | "DOCUMENT" | "VOICE";
  /** The app tells of a change, in JSON. */
  systemMessage: boolean;
  /** Rich text, or the id of the file. */
  content: string;
}
