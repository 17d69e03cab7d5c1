import { makeSearchable } from "@/common/utils/make-searchable";
import type { User } from "./user";

/** All names of a person in one text, as `isMeantBy` reads it. */
export function searchableNames({ firstname, lastname, alias }: User): string {
  return words([firstname, lastname, alias].filter(Boolean).join(" ")).join("");
}

/**
 * Tells whom a text means: each of its words begins one of the person's names, as "mü an" means
 * Anna Müller.
 */
export function isMeantBy(text: string): (names: string) => boolean {
  const beginnings = words(text);
  return (names) => beginnings.every((beginning) => names.includes(beginning));
}

/** Each with a blank before it. Both halves of a double name are words. */
function words(text: string): string[] {
  const parts = makeSearchable(text).replaceAll("-", "- ").split(" ");
  return parts.filter(Boolean).map((part) => ` ${part}`);
}
