import { makeSearchable } from "@/base/utils/make-searchable";
import type { User } from "./user";

/**
 * All names of a person in one text, in which a search looks for the beginnings of words: "mü an" means
 * Anna Müller.
 */
export function searchableNames({ firstname, lastname, alias }: User): string {
  return wordBeginnings([firstname, lastname, alias].filter(Boolean).join(" ")).join("");
}

/**
 * The words of a text, each with a blank before it. Both halves of a double name are words. Phones type
 * curly apostrophes, and what is pasted from a table has tabs.
 */
export function wordBeginnings(text: string): string[] {
  const words = makeSearchable(text).replaceAll("’", "'").replaceAll("-", "- ").split(/\s/);
  return words.filter(Boolean).map((word) => ` ${word}`);
}
