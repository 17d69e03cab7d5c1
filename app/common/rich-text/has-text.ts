import { getTextWithoutHtmlTags } from "@/base/utils/plain-text";

/** Whether a rich text says or shows anything. An emptied editor leaves an empty paragraph. */
export function hasText(content: string): boolean {
  return getTextWithoutHtmlTags(content).trim() !== "" || /<(img|figure|hr|input)\b/.test(content);
}
