import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { PICTURE_TYPES, usablePictures } from "@/common/images/usable-pictures";
import { SecurityService } from "@/common/security/security.service";
import { inject } from "@/registry";

export interface FileWish {
  onlyImages?: true;
  /** A portrait: the camera looks at the person. */
  isOfOneself?: true;
  multipleUpload?: true;
  /** All files of one folder. */
  folder?: true;
}

/** Opens the chooser of the browser or the phone. */
export function openFileChooser(
  wish: FileWish,
  acceptedTypes = acceptedTypesOf(wish),
): Promise<File[]> {
  // Some browsers clear away what stands in no document, also while its chooser is open.
  const input = document.body.appendChild(document.createElement("input"));
  input.hidden = true;
  input.type = "file";
  input.accept = acceptedTypes.join(",");
  input.multiple = Boolean(wish.multipleUpload);
  input.webkitdirectory = Boolean(wish.folder);
  inject(SecurityService).setAndroidExternalPluginActive(true, true);
  const choice = new Promise<File[]>((resolve) => {
    input.addEventListener("cancel", () => resolve([]));
    input.addEventListener("change", () => resolve(acceptable([...(input.files ?? [])], wish)));
    input.click();
  });
  return choice.finally(() => input.remove());
}

/** Those that are fine, as many as are wanted. */
export function acceptable(files: File[], { onlyImages, multipleUpload }: FileWish): File[] {
  const wanted = multipleUpload ? files : files.slice(0, 1);
  return onlyImages ? usablePictures(wanted) : wanted;
}

/** Without any, every type is accepted. */
export function acceptedTypesOf({ onlyImages }: FileWish): string[] {
  if (onlyImages) return PICTURE_TYPES;
  return (
    inject(TenantConfigurationService).getTenantProperties().supportedDocumentUploadTypes ?? []
  );
}
