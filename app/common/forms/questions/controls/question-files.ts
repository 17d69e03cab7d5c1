/*
 * Ties the general handling of attached documents to one question, whose `values` hold the ids of
 * its files. Question and form come through getters and are read anew at each use.
 */
import { AttachedDocuments } from "@/common/documents/attached-documents";
import { DocumentLookupService } from "@/common/documents/document-lookup.service";
import { inject } from "@/registry";
import type { FormFieldConfig } from "../../form";
import type { FormOfQuestion } from "./control";

/** The files that somebody has given in answer. Who has uploaded one may take it away again. */
export class QuestionFiles extends AttachedDocuments {
  constructor(
    getQuestion: () => FormFieldConfig,
    getForm: () => FormOfQuestion,
    isReadOnly: boolean,
  ) {
    // The question must have its stored id by the time this is called.
    const reference = () => {
      const { templateId, id } = getForm();
      return { templateId, formId: id, itemId: getQuestion().id! };
    };
    super({
      // `values` may also hold nulls and grid cells; only strings are ids of files.
      getIds: () => (getQuestion().values ?? []).filter((id) => typeof id === "string"),
      load: (id) => inject(DocumentLookupService).findMetadataForFormDocument(reference(), id),
      isOwner: () => false,
      getTarget: () => ({ refType: "refTypeForm", refId: reference() }),
      setIds: isReadOnly ? undefined : (ids) => (getQuestion().values = ids),
    });
  }
}
