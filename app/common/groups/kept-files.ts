import { forgetKeptImagesOfGroup } from "@/common/images/kept-images";
import { deleteKeptDocuments } from "@/device/documents";

/** What a phone has kept of a group's pictures and documents. It cannot tell whose documents they are: all go. */
export function forgetKeptFilesOf(groupId: string): void {
  void forgetKeptImagesOfGroup(groupId);
  void deleteKeptDocuments();
}
