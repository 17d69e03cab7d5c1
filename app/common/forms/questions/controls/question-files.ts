import { AttachedDocuments } from "@/common/documents/attached-documents";
import { DocumentLookupService } from "@/common/documents/document-lookup.service";
import { chooseFiles } from "@/common/files/choose-files";
import type { FileWish } from "@/common/files/file-chooser";
import { Config } from "@/config";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import type { FormFieldConfig } from "../../form";
import type { FormOfQuestion } from "./control";

/** Others would stop moving, or browsers can't draw them. */
const CUT = ["image/jpeg", "image/png", "image/webp"];

/** The files that somebody has given in answer. Who has uploaded one may take it away again. */
export class QuestionFiles extends AttachedDocuments {
  constructor(
    getQuestion: () => FormFieldConfig,
    getForm: () => FormOfQuestion,
    isReadOnly: boolean,
  ) {
    const reference = () => {
      const { templateId, id } = getForm();
      return { templateId, formId: id, itemId: getQuestion().id! };
    };
    super({
      getIds: () => (getQuestion().values ?? []).filter((id) => typeof id === "string"),
      load: (id) => inject(DocumentLookupService).findMetadataForFormDocument(reference(), id),
      isOwner: () => false,
      getTarget: () => ({ refType: "refTypeForm", refId: reference() }),
      setIds: isReadOnly ? undefined : (ids) => (getQuestion().values = ids),
    });
  }

  /** A single picture may be larger than what it is to show. On phones, that is done before. */
  override async choose(wish?: FileWish): Promise<void> {
    const files = await chooseFiles({ ...wish, multipleUpload: true });
    const [picture] = files;
    const isAlone = files.length === 1 && picture && CUT.includes(picture.type);
    if (Config.isMobileOrTablet || !isAlone) return this.add(files);
    const part = await inject(VlModalService).showImageCrop({ imageFile: picture });
    if (part) await this.add([new File([part], picture.name, { type: part.type })]);
  }
}
