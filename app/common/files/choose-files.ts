import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { PICTURE_TYPES, usablePictures } from "@/common/images/usable-pictures";
import { SecurityService } from "@/common/security/security.service";
import { Config } from "@/config";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";

export interface FileWish {
  onlyImages?: true;
  multipleUpload?: true;
  /** All files of one folder. */
  folder?: true;
}

/**
 * Lets people choose files of theirs: on phones in the way of the phone, which also offers its camera,
 * else in a dialog that takes what is dropped or pasted, too.
 */
export async function chooseFiles(wish: FileWish): Promise<File[]> {
  if (Config.isMobileOrTablet) return openFileChooser(wish);
  return (await inject(VlModalService).showBrowserUploadDialog(wish)) ?? [];
}

export function openFileChooser(wish: FileWish): Promise<File[]> {
  const input = document.createElement("input");
  input.type = "file";
  input.accept = acceptedTypes(wish).join(",");
  input.multiple = Boolean(wish.multipleUpload);
  input.webkitdirectory = Boolean(wish.folder);
  inject(SecurityService).setAndroidExternalPluginActive(true, true);
  return new Promise((resolve) => {
    input.addEventListener("cancel", () => resolve([]));
    input.addEventListener("change", () => resolve(acceptable([...(input.files ?? [])], wish)));
    input.click();
  });
}

/** Those that are fine, as many as are wanted. */
export function acceptable(files: File[], { onlyImages, multipleUpload }: FileWish): File[] {
  const wanted = multipleUpload ? files : files.slice(0, 1);
  return onlyImages ? usablePictures(wanted) : wanted;
}

/** Without any, every type is accepted. */
function acceptedTypes({ onlyImages }: FileWish): string[] {
  if (onlyImages) return PICTURE_TYPES;
  return (
    inject(TenantConfigurationService).getTenantProperties().supportedDocumentUploadTypes ?? []
  );
}
