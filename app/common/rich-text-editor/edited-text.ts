import {
  type EmbeddedType,
  replaceImageWithPlaceholder,
  replacePlaceholderWithImage,
} from "@/common/rich-text/embedded-images";
import { removeInternalAppLinkDomain } from "@/ui/links/app-links";
import type { RichTextEditorProps } from "./rich-text-editor.controller";

export interface EditedText {
  optionalTitle?: string;
  content: string;
  embeddedGalleryIds: string[];
}

type Owners = Pick<RichTextEditorProps, "embeddedType" | "embeddedTypeAdditionalForDisplay">;

/** Whose pictures may stand in a text. */
export const typesOf = (owners: Owners): EmbeddedType[] =>
  [owners.embeddedType, owners.embeddedTypeAdditionalForDisplay].filter(
    (type) => type !== undefined,
  );

/** A stored text with its pictures in place. */
export const toEdit = (stored: string, owners: Owners): string =>
  replacePlaceholderWithImage(stored, typesOf(owners));

/** The text as it is to be stored. */
export function edited(html: string, owners: Owners, optionalTitle?: string): EditedText {
  const stored = replaceImageWithPlaceholder(html, typesOf(owners));
  return {
    optionalTitle,
    content: removeInternalAppLinkDomain(stored.htmlWithPlaceholder, true),
    embeddedGalleryIds: stored.embeddedGalleryIds,
  };
}
