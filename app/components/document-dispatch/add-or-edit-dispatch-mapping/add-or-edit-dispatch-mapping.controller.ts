/*
 * Backs the dialog in which one dispatch is created, changed or deleted. Whether a stored dispatch
 * came with the parameters decides the rest: the draft starts from its settings or from those of
 * the definition, and saving updates or creates. The draft is shared with the kept changes and the
 * languages, and saving waits until the languages are complete.
 */
import { t, tMarkup } from "@/base/language/texts";
import { EditedRecord } from "@/base/records/edited-record";
import { plain } from "@/base/storage/stored-entry";
import { AppSystemService } from "@/base/tenant/app-system.service";
import type {
  DocumentDispatchDefinition,
  DocumentDispatchMapping,
} from "@/common/document-dispatch/dispatch";
import { DispatchMappingsService } from "@/common/document-dispatch/dispatch-mappings.service";
import { dispatchSettingsOf } from "@/common/document-dispatch/dispatch-settings";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { laidOver } from "@/ui/forms/laid-over";
import { EditedLanguages } from "@/ui/language/edited-languages";
import { RecordDialogController } from "@/ui/modal/record-dialog";

interface Parameters {
  documentDispatchDefinition: DocumentDispatchDefinition;
  /** Without one, the dispatch is new. */
  documentDispatchMapping?: DocumentDispatchMapping;
}

/**
 * The string stands for a deleted dispatch. DeliverDispatchMappingController leaves its page when
 * it gets it.
 */
type Result = DocumentDispatchMapping | "document_dispatch_definition_deleted";

/** One dispatch: its name, and the marker in the names of its files. The rest is as its kind says. */
export class AddOrEditDispatchMappingController extends RecordDialogController<Parameters, Result> {
  private readonly mappings = inject(DispatchMappingsService);

  private readonly definition = this.parameters.documentDispatchDefinition;
  private readonly stored = this.parameters.documentDispatchMapping;
  readonly isNew = !this.stored;
  /**
   * Fields are set in the order they are written, so this one has to stay below `definition` and
   * `stored`, and above what reads `edited`.
   */
  readonly edited = new EditedRecord(dispatchSettingsOf(this.stored ?? this.definition));
  readonly kept = keepChanges(
    `dispatch/${this.definition.id}/${this.stored?.id ?? "new"}`,
    this.edited,
  );
  readonly draft = this.edited.draft;
  readonly languages = new EditedLanguages(() => [this.draft.title, this.draft.description]);

  /** What says whose a file is. */
  get selectedIdentifier(): string {
    const fieldId = String(this.definition.customFieldId);
    // Both ids are compared as text, so that 7 finds "7". Without a match the label is that of the
    // user id.
    const field = inject(AppSystemService)
      .getUserProfileCustomFields()
      .find(({ customFieldId }) => String(customFieldId) === fieldId);
    return field?.customFieldConfigDisplayName ?? t("common.label.user-id");
  }

  async delete(): Promise<void> {
    await this.deleteWith(
      t("add-or-edit-dispatch-mapping.popup.title.delete"),
      tMarkup("add-or-edit-dispatch-mapping.popup.body.delete"),
      () => this.mappings.deleteDocumentDispatchMapping(this.stored!),
      "document_dispatch_definition_deleted",
    );
  }

  protected mayBeSaved = () => this.languages.areComplete();

  protected async write(): Promise<Result> {
    const { stored, definition } = this;
    if (!stored) {
      // The definition's id comes after the draft, so it wins over one that the draft may hold.
      const mapping = { ...plain(this.draft), dispatchDefinitionId: definition.id };
      return this.mappings.createDocumentDispatchMapping(mapping);
    }
    // Handed over as a function, so that the dispatch is not loaded before `laidOver` asks for it.
    const load = () => this.mappings.loadPresent(stored);
    return this.mappings.updateDocumentDispatchMapping(await laidOver(this.edited, load));
  }
}
