/*
 * Collects the details of a new person, checks them and hands them to `AppInvitationService`.
 * Typing a login name starts a search for a member who has it, and the result comes back through
 * the field's rules, which can block the form. `done` waits for this search and the checks of the
 * profile fields, asks for confirmation if there is no login name, and closes the dialog only with
 * an invited person. Meanwhile `kept` can take the typed texts and the language, and give them
 * back when the dialog is opened again.
 */
import { t } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import type { Changes } from "@/base/records/edited-record";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { MultiSelectAttribute } from "@/base/tenant/tenant-properties";
import { emailInWhitelist } from "@/common/contact/contact-rules";
import { type LoginName, loginNameField, loginNameForServer } from "@/common/contact/login-name";
import { makeProfileFields, valuesToStore } from "@/common/profile-fields/profile-field";
import { UserSearchService } from "@/common/users/user-search.service";
import { generateUserDisplayName } from "@/common/users/user-wrapper";
import { inject } from "@/registry";
import { atLeast, Field, required } from "@/ui/forms/field";
import { Form } from "@/ui/forms/form";
import { type Keepable, keepChanges } from "@/ui/forms/kept-changes";
import { TakenCheck } from "@/ui/forms/taken-check";
import { DialogController } from "@/ui/modal/dialog";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { AppInvitationService, type Invited } from "./app-invitation.service";
import type { Invitee } from "./registration-data.service";

/** What stands in the fields, by their names. */
type Texts = Record<string, string>;

interface Written extends Changes<Texts> {
  language: string;
}

const isLongEnough = atLeast(2);

/**
 * Asks who is to be invited, and how the invitation reaches that person. The dialog stays until the
 * back end has taken it.
 */
export class InviteeEditDetailsController extends DialogController<object, Invited> {
  /**
   * The order of these properties matters: the login name needs the tenant's settings, `form`
   * needs all fields, and `asKept` reads the fields and the language at once.
   */
  private readonly tenant = inject(TenantConfigurationService).getTenantProperties();
  readonly phoneNumberInvitationAllowed = Boolean(this.tenant.smsInvitationEnabled);

  readonly existence = new TakenCheck((name) => this.isMember(name));
  readonly loginName = loginNameField("", {
    isOptional: true,
    isEmailOnly: !this.phoneNumberInvitationAllowed,
    rules: {
      whitelist: emailInWhitelist,
      // Passes as long as no answer is there, which is why `areValuesFree` has to wait before it
      // trusts the form. The same holds for the next rule.
      alreadyExists: (name) => !this.existence.found("taken", name),
      checkFailed: (name) => !this.existence.found("failed", name),
    },
    onChange: () => this.checkExistence(),
  });
  /**
   * May be empty, but a single letter is refused.
   */
  readonly firstname = new Field<string>("", {
    rules: { length: (name) => !name || isLongEnough(name.trim()) },
  });
  readonly lastname = new Field<string>("", {
    rules: { required, length: (name) => isLongEnough(name.trim()) },
  });
  /**
   * Not a `Field`, so `form` doesn't know of it: a change of language alone is no unsaved change,
   * and `asKept` has to carry it separately.
   */
  language: string = inject(VlLanguageService).getLanguage();
  readonly profileFields = makeProfileFields({}, { isUserHimself: false, ignoreRequired: true });
  /**
   * The names are those under which texts are kept; the prefix keeps the id of a profile field
   * apart from the fixed names.
   */
  private readonly fields: Record<string, Field> = {
    loginName: this.loginName,
    firstname: this.firstname,
    lastname: this.lastname,
    ...Object.fromEntries(this.profileFields.map(({ id, field }) => [`custom${id}`, field])),
  };
  readonly form = new Form(...Object.values(this.fields));
  readonly kept = keepChanges("user/new", this.asKept());

  override hasUnsavedChanges(): boolean {
    return this.form.hasNewValues();
  }

  done(): Promise<void> {
    return this.form.send(async () => {
      // Comes before the confirmation, so that nobody is asked about an invitation that the form
      // would block anyway.
      if (!(await this.areValuesFree())) return;
      const name = this.loginName.value;
      if (!name && !(await this.confirmWithoutLogin())) return;
      const invited = await inject(AppInvitationService).invite(this.inviteeWith(name));
      // Without a result the dialog stays open with everything typed, and `invite` has already
      // said why.
      if (invited) this.closeModal(invited);
    });
  }

  private asKept(): Keepable {
    const hasChanges = () => this.hasUnsavedChanges();
    // This `language` is the one at opening, to which `reset` returns, whereas `takeChanges` reads
    // `this.language` as it is then.
    const { fields, language } = this;
    // Takes `typed` instead of `value`, so that unfinished input is kept as it stands in the
    // field.
    const textsNow = (): Texts =>
      Object.fromEntries(Object.entries(fields).map(([name, { typed }]) => [name, typed]));
    const before = textsNow();
    return {
      get hasChanges() {
        return hasChanges();
      },
      takeChanges: (): Written => ({ before, after: textsNow(), language: this.language }),
      giveBack: (changes) => {
        const { after, language } = changes as Written;
        this.language = language;
        for (const [name, text = ""] of Object.entries(after)) {
          // The company may have fewer fields by now.
          fields[name]?.type(text);
          fields[name]?.leave();
        }
      },
      reset: () => {
        this.language = language;
        for (const field of Object.values(fields)) field.reset();
      },
    };
  }

  private inviteeWith(name: string): Invitee {
    // "+49 170 1234567" gives the mobile number "+491701234567" and no e-mail address. An empty
    // name gives neither.
    const { username: email, mobilePhoneNumber }: LoginName = name ? loginNameForServer(name) : {};
    const names = {
      firstname: this.firstname.value.trim() || undefined,
      lastname: this.lastname.value.trim(),
    };
    const { chosenValues } = this;
    // One chosen value with this flag is enough to make the person searchable, even where the
    // company hides new people.
    const isToBeFound = chosenValues.some(
      ({ executeFunctionEnableFlagCanBeFoundByAllUsers: isAsked }) => isAsked,
    );
    const makesSuperior = chosenValues.some((value) => value.executeFunctionSetRoleSuperior);
    // The profile values come first, so the properties below win if a name should occur twice.
    // `superior` is either true or undefined, never false, and stays undefined if the inviting
    // person may not give roles.
    return {
      ...valuesToStore(this.profileFields, {}),
      ...names,
      alias: generateUserDisplayName(names, "last-first"),
      language: this.language,
      email,
      mobilePhoneNumber,
      notSearchable: Boolean(this.tenant.userNotSearchable) && !isToBeFound,
      superior: (makesSuperior && this.mayGiveRoles) || undefined,
    };
  }

  /** Some of them say more of a person than their name. */
  private get chosenValues(): MultiSelectAttribute[] {
    return this.profileFields.flatMap(({ attributes, chosen }) =>
      attributes.filter(({ multiSelectAttributeId: id }) => chosen.includes(id)),
    );
  }

  private get mayGiveRoles(): boolean {
    return inject(UserService).hasRoleAdminOrSuperior();
  }

  private checkExistence(): void {
    const { value, error } = this.loginName;
    // A name that already breaks a rule isn't worth a request.
    if (value && !error) this.existence.start(value);
  }

  /** Asks again where there is no answer yet, such as for a number that could not be read before. */
  private async areValuesFree(): Promise<boolean> {
    const { value } = this.loginName;
    // Doesn't look at the field's error as `checkExistence` does: a failed search is itself such
    // an error, and would then never be repeated. A search under way is awaited instead of started
    // twice.
    if (value && !this.existence.isRunning && !this.existence.found("free", value)) {
      this.existence.start(value);
    }
    await Promise.all([
      this.existence.settled(),
      ...this.profileFields.map((profileField) => profileField.checked()),
    ]);
    // Read only now, because the answers just awaited change what the rules say.
    return !this.form.isBlocked;
  }

  /**
   * The search rejects when it finds nobody, so "not found" is the good answer here. Other errors
   * are passed on, since they leave open whether the person exists; the field then shows
   * `checkFailed` instead of counting the name as free.
   */
  private async isMember(name: string): Promise<boolean> {
    const users = inject(UserSearchService);
    const { mobilePhoneNumber } = loginNameForServer(name);
    try {
      if (mobilePhoneNumber) await users.findUserByMobilePhoneNumber(mobilePhoneNumber);
      else await users.findUserByEmailAddress(name);
      return true;
    } catch (error) {
      if (inject(ServerErrorService).notFound(error)) return false;
      throw error;
    }
  }

  private async confirmWithoutLogin(): Promise<boolean> {
    // Phone numbers are mentioned only where the company allows inviting by them.
    const [title, body] = this.phoneNumberInvitationAllowed
      ? ([
          "addmembers.invitee_info.popup.title.invite_user_without_email_address_or_phone_number",
          "addmembers.invitee_info.popup.body.invite_user_without_email_address_or_phone_number",
        ] as const)
      : ([
          "addmembers.invitee_info.popup.title.invite_user_without_email_address",
          "addmembers.invitee_info.popup.body.invite_user_without_email_address",
        ] as const);
    const popup = inject(VlPopupService).confirm(t(title), t(body), t("common.button.yes_add"));
    return Boolean(await popup);
  }
}
