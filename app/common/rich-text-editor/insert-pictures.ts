/*
 * Puts a picture into a text under a temporary preview address and uploads it to the channel or
 * form that owns the text. When the upload ends, each node still showing the preview gets the
 * final address, or is taken out if there is none. The preview address links the two phases, so it
 * must stay valid until the document has been changed.
 */
import type { Node } from "@tiptap/pm/model";
import type { FormReference } from "@/common/documents/document-reference";
import { getChannelDocumentUrl, getFormDocumentUrl } from "@/common/documents/document-urls";
import { UploadDocumentService } from "@/common/documents/upload/upload-document.service";
import { lookupFileInfoBlob } from "@/common/files/file-info";
import type { EmbeddedType } from "@/common/rich-text/embedded-images";
import { inject } from "@/registry";
import type { RichText } from "./rich-text";
import { sentPictures, type StoredAttributes } from "./text/stored-attributes";

/** Whose pictures a text holds. */
interface PictureOwner {
  embeddedType?: EmbeddedType;
  /**
   * Counts for channels alone; the other types go by the form reference.
   */
  channelId?: string;
  formRefIdAsJson?: FormReference;
}

/** Of the kinds that every reader can see. */
export function isPicture(file: File): boolean {
  const { isImage, mimeType } = lookupFileInfoBlob(file);
  return isImage || mimeType === "image/bmp";
}

/** Whether the text has a place for pictures. */
export function holdsPictures({ embeddedType, channelId, formRefIdAsJson }: PictureOwner): boolean {
  // A dispatch holds no pictures even with a form reference. Uploading relies on this check, since
  // it takes the matching reference for granted.
  if (embeddedType === "embedded-type-channel") return Boolean(channelId);
  return embeddedType !== "embedded-type-document-dispatch" && Boolean(formRefIdAsJson);
}

/** Shows a picture at once, and sends it to the owner of the text meanwhile. */
export function insertPicture(text: RichText, file: File, owner: PictureOwner): Promise<void> {
  const preview = URL.createObjectURL(file);
  text.insertBlock(`<figure class="image"><img src="${preview}"></figure>`);
  return sendPicture(text, file, preview, owner);
}

/** Sends a picture that the text shows by the address of its preview, and puts its own address there. */
export async function sendPicture(
  text: RichText,
  file: File,
  preview: string,
  owner: PictureOwner,
): Promise<void> {
  // A failed upload becomes a missing address, so that the clean-up below still runs.
  const url = await upload(file, owner).catch(() => undefined);
  // Noted before the editor is looked at, so the address is kept even if the editor is gone by
  // then.
  if (url) sentPictures.set(preview, url);
  // Read after the upload, because the text may have been edited meanwhile.
  const { state, view, isDestroyed } = text.editor;
  if (!isDestroyed) {
    const change = state.tr;
    // Goes from the end to the start: with pictures at 5 and 20, deleting the one at 20 leaves
    // position 5 right.
    for (const { position, node } of findPictures(state.doc, preview).reverse()) {
      if (url) change.setNodeAttribute(position, "stored", { ...node.attrs.stored, src: url });
      else if (node.type.name === "image") change.delete(position, position + 1);
      else {
        // Here the picture is part of a larger block, and the whole block around it goes.
        const $picture = state.doc.resolve(position);
        change.delete($picture.before(), $picture.after());
      }
    }
    // Kept out of the history, so that undo does not step back to the preview.
    view.dispatch(change.setMeta("addToHistory", false));
  }
  URL.revokeObjectURL(preview);
}

async function upload(file: File, owner: PictureOwner): Promise<string | undefined> {
  const { embeddedType, channelId = "", formRefIdAsJson } = owner;
  const isOfChannel = embeddedType === "embedded-type-channel";
  const [sent] = await inject(UploadDocumentService).uploadDocuments(
    isOfChannel
      ? { refType: "refTypeChannel", refId: channelId }
      : { refType: "refTypeForm", refId: formRefIdAsJson! },
    [file],
  );
  // One file was sent, so one result is expected; without a gallery id it counts as failed.
  const galleryId = sent?.document?.galleryId;
  if (!galleryId) return undefined;
  return isOfChannel
    ? getChannelDocumentUrl(channelId, galleryId)
    : getFormDocumentUrl(formRefIdAsJson!, galleryId);
}

function findPictures(doc: Node, src: string): { position: number; node: Node }[] {
  const found: { position: number; node: Node }[] = [];
  // Collects every match, as a picture may have been copied within the text, and in document
  // order.
  doc.descendants((node, position) => {
    if ((node.attrs.stored as StoredAttributes | null)?.src === src) found.push({ position, node });
  });
  return found;
}
