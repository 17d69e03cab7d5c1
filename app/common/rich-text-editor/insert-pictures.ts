import type { Node } from "@tiptap/pm/model";
import type { FormReference } from "@/common/documents/document-reference";
import { getChannelDocumentUrl, getFormDocumentUrl } from "@/common/documents/document-urls";
import { UploadDocumentService } from "@/common/documents/upload/upload-document.service";
import type { EmbeddedType } from "@/common/rich-text/embedded-images";
import { inject } from "@/registry";
import type { RichText } from "./rich-text";
import type { StoredAttributes } from "./text/stored-attributes";

/** Whose pictures a text holds. */
export interface PictureOwner {
  embeddedType?: EmbeddedType;
  channelId?: string;
  formRefIdAsJson?: FormReference;
}

/** Shows pictures at once, and sends them to the owner of the text meanwhile. */
export async function insertPictures(
  text: RichText,
  files: readonly File[],
  owner: PictureOwner,
): Promise<void> {
  await Promise.all(files.map((file) => insertPicture(text, file, owner)));
}

/** Whether the text has a place for pictures. */
export function holdsPictures({ embeddedType, channelId, formRefIdAsJson }: PictureOwner): boolean {
  if (embeddedType === "embedded-type-channel") return Boolean(channelId);
  return embeddedType !== "embedded-type-document-dispatch" && Boolean(formRefIdAsJson);
}

async function insertPicture(text: RichText, file: File, owner: PictureOwner): Promise<void> {
  const preview = URL.createObjectURL(file);
  text.replaceSelection(`<figure class="image"><img src="${preview}"></figure>`);
  const url = await upload(file, owner).catch(() => undefined);
  const { state, view, isDestroyed } = text.editor;
  if (!isDestroyed) {
    const found = findPicture(state.doc, preview);
    if (found) {
      const { position, node } = found;
      const change = url
        ? state.tr.setNodeAttribute(position, "stored", { ...node.attrs.stored, src: url })
        : state.tr.delete(position - 1, position + node.nodeSize + 1);
      view.dispatch(change.setMeta("addToHistory", false));
    }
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
  const galleryId = sent?.document?.galleryId;
  if (!galleryId) return undefined;
  return isOfChannel
    ? getChannelDocumentUrl(channelId, galleryId)
    : getFormDocumentUrl(formRefIdAsJson!, galleryId);
}

function findPicture(doc: Node, src: string): { position: number; node: Node } | undefined {
  let found: { position: number; node: Node } | undefined;
  doc.descendants((node, position) => {
    if ((node.attrs.stored as StoredAttributes | null)?.src === src) found = { position, node };
    return !found;
  });
  return found;
}
