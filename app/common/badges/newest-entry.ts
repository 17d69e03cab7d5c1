import { labelled } from "@/base/language/colon";

/** What was said last in a group or channel. */
export interface NewestEntry {
  text: string;
  /** As soon as the person is known. */
  author?: string;
}

/** Of some messages there is nothing to say: they are gone. */
export const previewOf = ({ author, text }: Partial<NewestEntry> = {}) =>
  author && text ? labelled(author, text) : text;
