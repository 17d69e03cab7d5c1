import { createOnce } from "@/base/requests/create-once";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import { type DocumentMetadata, uploaderOf } from "../document";
import { DocumentCacheService } from "../document-cache.service";
import { DocumentDataService } from "../document-data.service";
import type { UploadTarget } from "../document-reference";
import type { FileUpload } from "./file-upload";

/** What the back end answers: of a picture in a chat only its id. */
export interface UploadAnswer {
  documentMetadata?: DocumentMetadata;
  imageMetadata?: { galleryId: string }[];
}

/**
 * Sends a file whose answer may have got lost before: of a group, the back end names the files that have arrived.
 * Elsewhere nobody sees one that nothing holds.
 */
export async function sendOnce(
  { refType, refId }: UploadTarget,
  { file, info }: FileUpload,
  send: () => Promise<UploadAnswer>,
): Promise<UploadAnswer> {
  const isOfGroup = refType === "refTypeGroupMessage" || refType === "refTypeGroupEvent";
  if (!isOfGroup || info.isImage) return send();
  const me = inject(UserService).getUserId();
  const documentMetadata = await createOnce({
    place: `${refType}/${refId}`,
    wanted: { filename: file.name, contentSize: file.size },
    id: "galleryId",
    known: inject(DocumentCacheService).getDocumentsOfGroup(refId),
    load: async () => {
      const present = await inject(DocumentDataService).findGroupGalleryMetadata(refId);
      return present.filter((one) => uploaderOf(one) === me && !one.markedAsTrash);
    },
    create: async () => (await send()).documentMetadata,
  });
  return { documentMetadata };
}
