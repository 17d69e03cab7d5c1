/*
 * Runs the dialog in which an administrator creates, changes or deletes a profile field. The draft
 * lives in an EditedField, which also decides what is sent; this class adds the checks against the
 * other fields, the questions to the user and the explanation of refusals. Saving goes through
 * mayBeSaved and then write, which reads the stored field anew and lays the changes over it.
 * Values of a multi-select field are edited in a dialog of their own and come back into the draft,
 * so they are saved only with the field.
 */
import { t, tMarkup } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { AppSystemService, type NamedProfileField } from "@/base/tenant/app-system.service";
import type { CustomFieldConfig, EditedAttribute } from "@/base/tenant/tenant-properties";
import { EmojiService } from "@/common/emoji/emoji.service";
import type { UserGroup } from "@/common/users/user-group";
import { UserGroupCacheService } from "@/common/users/user-group-cache.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { RecordDialogController } from "@/ui/modal/record-dialog";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { EditedField, keyOf } from "./edited-field";

const NAME = "AddOrEditUserProfileCustomFieldController";

/** Designs a field of everybody's profile. */
export class AddOrEditUserProfileCustomFieldController extends RecordDialogController<
  { customField?: CustomFieldConfig },
  CustomFieldConfig[] | "deleted"
> {
  private readonly system = inject(AppSystemService);
  private readonly serverErrors = inject(ServerErrorService);

  /**
   * Undefined for a new field. The fields below are built from it, so it has to come before them.
   */
  private readonly stored = this.parameters.customField;
  /** As they are now: once a new field is saved, it would count as another one. */
  private readonly others: NamedProfileField[] = this.system
    .getUserProfileCustomFields(true)
    .filter(({ customFieldId }) => customFieldId !== this.stored?.customFieldId);
  readonly isNew = !this.stored;
  readonly edited = new EditedField(this.stored);
  /**
   * Each field keeps its changes under its own id, and new ones share the name new. The dialog for
   * a value extends this name by the key of the value.
   */
  readonly kept = keepChanges(`profile-field/${this.stored?.customFieldId ?? "new"}`, this.edited);
  readonly draft = this.edited.draft;
  runningEffect?: string;

  /** Those that offer choices: who has which of them can decide on who has this field. */
  get choiceFields(): NamedProfileField[] {
    // The field itself is not among them, so it cannot be made to depend on itself.
    return this.others.filter(({ type }) => type === "multi-select");
  }

  get isSecondFactorTaken(): boolean {
    return this.isTaken("multiFactorAuth");
  }

  get isRefIdTaken(): boolean {
    return this.isTaken("refId");
  }

  get isWithoutValues(): boolean {
    return this.draft.type === "multi-select" && this.edited.values.length === 0;
  }

  /**
   * A second factor that may be left empty would be of no use, so asking for it makes the field
   * mandatory. Switching it off leaves mandatory as it is.
   */
  setSecondFactor(isAsked: boolean): void {
    this.draft.multiFactorAuth = isAsked;
    if (isAsked) this.draft.mandatory = true;
  }

  async editValue(value?: EditedAttribute): Promise<void> {
    const result = await inject(VlModalService).showAddOrEditMultiSelectAttribute({
      name: `${this.kept.name}/${value ? keyOf(value) : "new"}`,
      multiSelectAttribute: value,
    });
    // A dialog closed without a result matches none of these cases and leaves the draft alone. A
    // new value arrives whole in after, which is why it can be added as it is.
    if (result === "multi-select-attribute-deleted") this.edited.removeValue(value!);
    else if (result && value) this.edited.changeValue(value, result);
    else if (result) this.edited.addValue(result.after as EditedAttribute);
  }

  async chooseEmoji(event: Event): Promise<void> {
    const emoji = await inject(EmojiService).pickEmoji(event);
    if (emoji) this.draft.emoji = emoji;
  }

  /** A second tap ends it. */
  async showEffect(): Promise<void> {
    // Loaded only when somebody wants to see an effect.
    const { ParticlesService } = await import("@/ui/celebrations/particles.service");
    const effects = inject(ParticlesService);
    // This passes the effect that is running, as the draft may name another one by now.
    if (this.runningEffect) return effects.showEffect(this.runningEffect);
    const { emoji, notification } = this.draft;
    const { effect, text } = notification;
    // Set until the effect is over, so that a tap in the meantime is recognised as the second one.
    this.runningEffect = effect;
    await effects.showEffect(effect, text, emoji, this.edited.languages.current);
    this.runningEffect = undefined;
  }

  /** A user group that selects people by the field would reach nobody any more, unnoticed. */
  async delete(): Promise<void> {
    // User groups hold the chosen values under this key, for example custom7 for the field with id
    // 7. An empty list of values does not count as a usage.
    const key = `custom${this.stored!.customFieldId}`;
    this.notifications.showWithSpinner();
    const groupNames = await this.serverErrors
      .told(
        `${NAME}: Error checking usages of profile field`,
        this.namesOfUserGroups(({ userVisibility }) => Boolean(userVisibility?.[key]?.length)),
      )
      .catch(() => undefined);
    // Undefined means that the groups could not be loaded, while an empty list means that no group
    // uses the field. Only the latter may lead on to the deletion.
    if (!groupNames) return;
    this.notifications.hide();
    if (groupNames.length > 0) {
      const userGroupNames = groupNames.join(", ");
      await inject(VlPopupService).alert(
        t("add-or-edit-custom-field.popup.title.usage_found_cannot_be_deleted"),
        tMarkup("add-or-edit-custom-field.popup.body.usage_found_cannot_be_deleted", {
          userGroupNames,
        }),
        t("common.button.ok_got_it"),
      );
      return;
    }
    await this.deleteWith(
      t("add-or-edit-custom-field.popup.title.delete_user_custom_profile_field"),
      tMarkup("add-or-edit-custom-field.popup.body.delete_user_custom_profile_field"),
      () =>
        this.serverErrors.told(
          `${NAME}: Error deleting user custom profile field`,
          this.system.deleteUserProfileCustomField(this.stored!),
        ),
      "deleted",
    );
  }

  /**
   * The question comes last, so nobody is asked to confirm a draft that cannot be saved anyway.
   */
  protected async mayBeSaved(): Promise<boolean> {
    const { languages } = this.edited;
    if (this.isSecondFactorTaken || this.isRefIdTaken || languages.isNameMissing) return false;
    if (!(await languages.areComplete()) || this.isWithoutValues) return false;
    const isSure = await inject(VlPopupService).confirm(
      t("add-or-edit-custom-field.popup.title.save_changes"),
      tMarkup("add-or-edit-custom-field.popup.body.save_changes"),
      t("common.button.yes_save_changes"),
    );
    return Boolean(isSure);
  }

  protected async write(): Promise<CustomFieldConfig[]> {
    const { system, stored } = this;
    try {
      // The await matters: without it a rejection would leave this method without passing through
      // the catch below.
      if (!stored) return await system.createUserProfileCustomField(this.edited.toSave());
      // Fetches the field as it is now, not as it was on opening, so that changes by others are
      // kept. It gives undefined if the field no longer exists.
      const load = async () => {
        const all = await system.refreshUserProfileCustomFields();
        return all.find(({ customFieldId }) => customFieldId === stored.customFieldId);
      };
      return await system.updateUserProfileCustomField(await this.edited.toSaveOver(load));
    } catch (error) {
      await this.explain(error);
      // Explaining does not settle the failure. It is thrown on, so the caller does not take the
      // field for saved and the dialog stays open.
      throw error;
    }
  }

  /** Only one field of a company can have it. */
  private isTaken(setting: "multiFactorAuth" | "refId"): boolean {
    // Only text fields can have these settings. One left over from before the type was changed
    // blocks nothing, as it is not saved either.
    const isAsked = this.draft.type === "text" && this.draft[setting];
    return isAsked && this.others.some((field) => field[setting]);
  }

  /**
   * Goes from the particular to the general, and the first explanation that fits ends it.
   */
  private async explain(error: unknown): Promise<void> {
    if (this.serverErrors.handleError(error)) return;
    // If the field was unique already, the conflict must have another cause, and the steps below
    // deal with it.
    if (this.serverErrors.conflict(error) && this.draft.unique && !this.stored?.unique) {
      void this.notifications.error(
        t("add-or-edit-custom-field.notification.body.cannot_be_made_unique"),
        t("add-or-edit-custom-field.notification.title.cannot_be_made_unique"),
      );
      return;
    }
    // The back end names the groups that still use a removed value by their ids, which are turned
    // into names for the message.
    const groupIds = this.serverErrors.getDetailValue<string[]>(error, "userGroupIds");
    // Empty where they cannot be told.
    const groupNames =
      groupIds && (await this.namesOfUserGroups(({ id }) => groupIds.includes(id)).catch(() => []));
    // Without a single name the message would say nothing, so such a failure is logged and
    // reported as unexpected.
    if (groupNames?.length) {
      const userGroupNames = groupNames.join(", ");
      void this.notifications.error(
        tMarkup(
          "add-or-edit-custom-field.notification.body.saving_not_possible_removed_selection_still_used",
          { userGroupNames },
        ),
        t(
          "add-or-edit-custom-field.notification.title.saving_not_possible_removed_selection_still_used",
        ),
      );
      return;
    }
    vlRemoteLogger.error(`${NAME}: Error saving changes`, error);
    void this.notifications.unexpectedError();
  }

  /**
   * A failure to load the groups is passed on, because the callers treat it differently: delete
   * stops, while explain goes on without names.
   */
  private async namesOfUserGroups(isMeant: (group: UserGroup) => boolean): Promise<string[]> {
    const groups = await inject(UserGroupCacheService).loadUserGroupsForAdminRealm();
    return groups.filter(isMeant).map(({ userGroupDisplayName }) => userGroupDisplayName);
  }
}
