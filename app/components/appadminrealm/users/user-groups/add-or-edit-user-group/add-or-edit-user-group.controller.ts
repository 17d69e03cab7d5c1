/*
 * Edits one user group, new or stored, on a draft that is compared with and laid over the stored
 * record. Membership comes from a rule on profile fields, from people added singly, or from both;
 * each new rule starts a count of the people it reaches. Saving goes through mayBeSaved(), which
 * checks completeness and then asks, and on to write(). Deleting first asks whether the group is
 * in use. An empty rule means everybody and a missing one means no rule, a difference that runs
 * through the whole class.
 */
import { t, tMarkup } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { EditedRecord } from "@/base/records/edited-record";
import { LatestQuestion } from "@/base/requests/latest-question";
import { plain } from "@/base/storage/stored-entry";
import { AppSystemService, type NamedProfileField } from "@/base/tenant/app-system.service";
import { omit } from "@/base/utils/omit";
import { makeKnown } from "@/common/users/listed-users";
import { UserDataService } from "@/common/users/user-data.service";
import type { UserGroup } from "@/common/users/user-group";
import { UserGroupCacheService } from "@/common/users/user-group-cache.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { laidOver } from "@/ui/forms/laid-over";
import { EditedLanguages } from "@/ui/language/edited-languages";
import { RecordDialogController } from "@/ui/modal/record-dialog";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { UsagesOfUserGroupService } from "../usages-of-user-group.service";

/**
 * A group that is being created has no id yet, while description and additional people are
 * required so that the form can bind to them without checks.
 */
type NewUserGroup = Omit<UserGroup, "id"> &
  Required<Pick<UserGroup, "description" | "additionalUserIds">>;

/** A user group: its names, and who is in it, by a rule on the profiles or one by one. */
export class AddOrEditUserGroupController extends RecordDialogController<
  { userGroup?: UserGroup },
  UserGroup
> {
  private readonly cache = inject(UserGroupCacheService);
  private readonly popups = inject(VlPopupService);
  private readonly language = inject(VlLanguageService);

  /**
   * Has to stand before the fields below: they are initialised from top to bottom, and both isNew
   * and the settings for the edited record read it. The same holds for the language service above.
   */
  private readonly stored = this.parameters.userGroup;
  readonly isNew = !this.stored;
  readonly edited = new EditedRecord(this.settings);
  /**
   * Keyed by the id of the group, or by "new", so changes kept for one group are not offered for
   * another.
   */
  readonly kept = keepChanges(`user-group/${this.stored?.id ?? "new"}`, this.edited);
  readonly draft = this.edited.draft;
  /**
   * Passed as a function, so the texts are looked up in the draft when they are needed.
   */
  readonly languages = new EditedLanguages(() => [this.draft.title, this.draft.description]);
  /** Those whom the rule takes in. */
  private reach?: string[];
  readonly loadingReach = new LatestQuestion();
  /**
   * Taken from the stored rule and not from the draft, so a field that is switched off stays
   * listed after its last value was taken away, and can be chosen again.
   */
  private readonly formerlyAsked = new Set(Object.keys(this.stored?.userVisibility ?? {}));

  override beforeEnter(): void {
    if (this.draft.userVisibility) void this.loadReach();
  }

  /**
   * Drops a count that is still under way before the dialog ends.
   */
  override end(): void {
    this.loadingReach.drop();
    super.end();
  }

  /** Unknown while they are counted. */
  get reachCount(): number | undefined {
    return this.loadingReach.isOpen ? undefined : this.reach?.length;
  }

  get lacksPeople(): boolean {
    // An empty rule is an object and so counts as people; only a missing rule together with an
    // empty list leaves the group without anybody.
    const { userVisibility, additionalUserIds } = this.draft;
    return !userVisibility && additionalUserIds.length === 0;
  }

  /** Those that a rule can ask for. One that was switched off since counts on, where the rule asks for it. */
  get fields(): NamedProfileField[] {
    const fields = inject(AppSystemService).getUserProfileCustomFields(true);
    return fields.filter(
      (field) =>
        field.type === "multi-select" && (field.enabled || this.formerlyAsked.has(keyOf(field))),
    );
  }

  /** An empty rule takes in everybody. */
  setRule(rule: UserGroup["userVisibility"]): void {
    this.draft.userVisibility = rule;
    // An empty rule is truthy and is counted too, while undefined starts no count.
    if (rule) void this.loadReach();
  }

  /** What the rule asks of a profile field. */
  chosenIn(field: NamedProfileField): string[] {
    return this.draft.userVisibility?.[keyOf(field)] ?? [];
  }

  choose(field: NamedProfileField, ids: string[]): void {
    // Builds a new rule without this field and adds the key again only if something is chosen.
    // Clearing the last condition therefore leaves {}, for which isSure() asks its stricter
    // question.
    const others = omit(this.draft.userVisibility ?? {}, keyOf(field));
    this.setRule(ids.length > 0 ? { ...others, [keyOf(field)]: ids } : others);
  }

  showUsages(): void {
    void inject(VlModalService).showUsagesOfUserGroup({ userGroup: this.stored! });
  }

  /** Nothing that is shown to this group may lose its readers, or get others, unnoticed. */
  async delete(): Promise<void> {
    const userGroup = this.stored!;
    this.notifications.showWithSpinner();
    // Three outcomes: true, false, or undefined if the check failed. The failure needs its own
    // value, since a plain test for falsy would take it for "not in use" and go on to delete.
    const isInUse = await inject(ServerErrorService)
      .told(
        "AddOrEditUserGroupController: Error checking usages of user group",
        inject(UsagesOfUserGroupService).isInUse(userGroup.id),
      )
      .catch(() => undefined);
    if (isInUse === undefined) return;
    this.notifications.hide();
    if (isInUse) {
      await this.popups.alert(
        t("add-or-edit-user-group.popup.title.usage_found_cannot_be_deleted"),
        tMarkup("add-or-edit-user-group.popup.body.usage_found_cannot_be_deleted"),
        t("common.button.ok_got_it"),
      );
      return;
    }
    await this.deleteWith(
      t("add-or-edit-user-group.popup.title.delete_user_group"),
      tMarkup("add-or-edit-user-group.popup.body.delete_user_group"),
      () => this.cache.deleteUserGroup(userGroup.id),
      userGroup,
    );
  }

  /**
   * Asks with the rule as it is at the start of the call. A falsy answer leaves the former reach
   * in place, whereas an empty list is truthy and is stored as a reach of nobody.
   */
  async loadReach(): Promise<void> {
    const rule = this.draft.userVisibility;
    const ask = () => inject(UserDataService).loadUserReach(rule);
    const reach = await this.loadingReach.ask(ask);
    if (reach) this.reach = reach;
  }

  async showReach(): Promise<void> {
    // Covers both a reach that is not known yet and one without people.
    if (!this.reach?.length) return;
    const userIds = [...this.reach];
    try {
      // The people are loaded before the dialog opens; if that fails, the error is reported and no
      // dialog follows.
      await makeKnown(userIds);
      const headerTranslationKey = "statistics.label.visible_for";
      void inject(VlModalService).showUsers({ userIds, headerTranslationKey });
    } catch (error) {
      const text = "AddOrEditUserGroupController: Error loading the people of a group";
      inject(ServerErrorService).report(error, text);
    }
  }

  protected async mayBeSaved(): Promise<boolean> {
    // The question comes second, so nobody is asked to confirm a group that is incomplete anyway.
    return (await this.isComplete()) && this.isSure();
  }

  protected async write(): Promise<UserGroup> {
    const { stored } = this;
    if (!stored) return this.cache.createUserGroup(plain(this.draft));
    // A stored group is not written from the draft alone. The record is loaded afresh and the
    // edits are laid over it, so that what others have changed since the dialog was opened can
    // survive.
    const load = () => this.cache.loadPresent(stored.id);
    return this.cache.updateUserGroup(await laidOver(this.edited, load));
  }

  private async isComplete(): Promise<boolean> {
    // Names are checked before people, so one attempt shows at most one of the two complaints.
    if (!(await this.languages.areComplete())) return false;
    if (!this.lacksPeople) return true;
    await this.popups.alert(
      t("add-or-edit-user-group.popup.title.no_user_selected"),
      t("add-or-edit-user-group.popup.body.no_user_selected"),
      t("common.button.ok_got_it"),
    );
    return false;
  }

  private async isSure(): Promise<boolean> {
    const { userVisibility } = this.draft;
    const yes = t("common.button.yes_save_changes");
    // Stays undefined without a rule, which leads to the ordinary question. Only {} gets the
    // confirmation used for deletions, as it would put everybody into the group.
    const hasEverybody = userVisibility && Object.keys(userVisibility).length === 0;
    const answer = hasEverybody
      ? this.popups.confirmDelete(
          t("add-or-edit-user-group.popup.title.all_users_selected"),
          tMarkup("add-or-edit-user-group.popup.body.all_users_selected"),
          yes,
        )
      : this.popups.confirm(
          t("common.notification.title.really_save_changes"),
          tMarkup("common.notification.body.really_save_changes"),
          yes,
        );
    return Boolean(await answer);
  }

  /** What the back end has added to the record goes back with it. */
  private get settings(): NewUserGroup {
    const group = plain(this.stored) ?? { title: { [this.language.getLanguage()]: "" } };
    // The defaults come first, so what the group already has wins: a stored group without a
    // description gets {}, and one with a description keeps it.
    return { description: {}, additionalUserIds: [], ...group };
  }
}

/**
 * The form in which rules name a field: the id "2" becomes "custom2". Reading, changing and
 * listing conditions all rely on this same key.
 */
const keyOf = ({ customFieldId }: NamedProfileField) => `custom${customFieldId}`;
