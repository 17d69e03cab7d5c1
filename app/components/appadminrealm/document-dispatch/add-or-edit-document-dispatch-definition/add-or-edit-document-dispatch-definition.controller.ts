/*
 * Lets an admin create, change or delete one definition in a dialog. The draft starts from the
 * stored definition or from defaults, and the form edits that draft. Saving first passes
 * mayBeSaved, which checks the languages and asks about the senders, and then write, which updates
 * or creates. Each way of finishing yields a result that tells the opener what happened.
 */
import { t, tMarkup } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { EditedRecord } from "@/base/records/edited-record";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { AppSystemService } from "@/base/tenant/app-system.service";
import type {
  DocumentDispatchDefinition,
  NewDispatchDefinition,
} from "@/common/document-dispatch/dispatch";
import { DispatchDefinitionsService } from "@/common/document-dispatch/dispatch-definitions.service";
import { dispatchSettingsOf } from "@/common/document-dispatch/dispatch-settings";
import { PermissionService } from "@/common/security/permission.service";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { laidOver } from "@/ui/forms/laid-over";
import { EditedLanguages } from "@/ui/language/edited-languages";
import { RecordDialogController } from "@/ui/modal/record-dialog";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/** Whoever may send such documents also sees what all others have got. */
export const FEW_SENDERS = 10;

type Result =
  "document_dispatch_definition_updated_or_created" | "document_dispatch_definition_deleted";

/** A kind of documents that are sent one by one: how each finds its recipient, and who sends them. */
export class AddOrEditDocumentDispatchDefinitionController extends RecordDialogController<
  { documentDispatchDefinition?: DocumentDispatchDefinition },
  Result
> {
  private readonly definitions = inject(DispatchDefinitionsService);

  /**
   * The fields below are initialised from top to bottom and build on each other: stored decides
   * isNew and the content of edited, and draft and languages read from edited. Keep this order.
   */
  private readonly stored = this.parameters.documentDispatchDefinition;
  readonly isNew = !this.stored;
  readonly edited = new EditedRecord<NewDispatchDefinition>(
    this.stored
      ? { ...dispatchSettingsOf(this.stored), customFieldId: this.stored.customFieldId }
      : newDefinition(),
  );
  /**
   * Kept changes are filed by id, so two definitions do not mix; all new ones share the name
   * "dispatch-definition/new".
   */
  readonly kept = keepChanges(`dispatch-definition/${this.stored?.id ?? "new"}`, this.edited);
  readonly draft = this.edited.draft;
  readonly languages = new EditedLanguages(() => [this.draft.title, this.draft.description]);

  /** What can say whose a file is: the person's id, or a profile field that nobody shares. */
  get identifiers(): { value: string; text: string }[] {
    const userId = { value: "", text: t("common.label.user-id") };
    return [userId, ...uniqueTextFields(this.languages.current)];
  }

  async delete(): Promise<void> {
    // The deletion is passed as a function, so that deleteWith decides when it runs. It relies on
    // a stored definition, which a new one does not have.
    await this.deleteWith(
      t("add-or-edit-dispatch-definition.popup.title.delete"),
      tMarkup("add-or-edit-dispatch-definition.popup.body.delete"),
      () => this.definitions.deleteDocumentDispatchDefinition(this.stored!.id),
      "document_dispatch_definition_deleted",
    );
  }

  protected async mayBeSaved(): Promise<boolean> {
    // Incomplete languages end the attempt here, before anybody is asked about the senders.
    if (!(await this.languages.areComplete())) return false;
    const restrictions = [this.draft.ownerRestriction];
    try {
      // The answer becomes the result of mayBeSaved. The threshold of 10 goes in together with the
      // one restriction that says who may send.
      return await inject(PermissionService).showReallySaveDialogNotRestrictedEnoughWarning(
        FEW_SENDERS,
        restrictions,
      );
    } catch (error) {
      // The log has it already.
      if (!inject(ServerErrorService).handleError(error)) {
        // Shown just for errors that handleError did not deal with, so that one failure does not
        // bring two messages.
        void this.notifications.unexpectedError();
      }
      // If the check itself fails, the definition is not saved: without an answer there is no
      // consent.
      return false;
    }
  }

  protected async write(): Promise<Result> {
    const { stored, definitions } = this;
    if (stored) {
      // Loads the definition as it is at the time of saving, not as it was when the dialog opened,
      // so that changes made elsewhere in between are the base for this person's own.
      const load = () => definitions.loadPresent(stored.id);
      await definitions.updateDocumentDispatchDefinition(await laidOver(this.edited, load));
    } else await definitions.createDocumentDispatchDefinition(plain(this.draft));
    return "document_dispatch_definition_updated_or_created";
  }
}

/** Back ends number their fields, and a definition names its own in text. */
function uniqueTextFields(language?: string) {
  // Both conditions must hold: a text field that is not unique could point to several people, and
  // a unique field of another type is left out as well.
  return inject(AppSystemService)
    .getUserProfileCustomFields(false, language)
    .filter(({ type, unique }) => type === "text" && unique)
    .map(({ customFieldId, customFieldConfigDisplayName: text }) => ({
      value: String(customFieldId),
      text,
    }));
}

/**
 * Needs a signed-in user, who becomes the sole sender at first. The title starts with an entry for
 * the current language. If the profile has no unique text field, customFieldId is undefined.
 */
function newDefinition(): NewDispatchDefinition {
  return {
    title: { [inject(VlLanguageService).getLanguage()]: "" },
    description: {},
    customFieldId: uniqueTextFields()[0]?.value,
    notification: { push: true, email: false, badge: true },
    ownerRestriction: { userIds: [inject(UserService).getUserId()!], userGroupIds: [] },
  };
}
