/*
 * Holds one person's profile in form fields and works out from them what is to be saved. The
 * constructor fills the fields from the record and keeps their first values, against which later
 * changes are told. What is saved is laid over the record as it stands at that moment, so a value
 * that nobody touched here follows the record. Unsaved input can be taken out of one instance and
 * given back to another, which may have been built from a newer record. The listing in the
 * directory is kept beside the fields, because choosing certain values switches it on.
 */
import type { Changes } from "@/base/records/edited-record";
import { WrittenTexts } from "@/base/records/written-texts";
import { UserService } from "@/base/session/user.service";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { VlEmailService } from "@/common/contact/vl-email.service";
import { VlPhoneNumberService } from "@/common/contact/vl-phone-number.service";
import {
  makeProfileFields,
  type ProfileField,
  valuesToStore,
} from "@/common/profile-fields/profile-field";
import type { ProfileChanges as ProfileToSave } from "@/common/users/user-data.service";
import { UserSearchService } from "@/common/users/user-search.service";
import { generateUserDisplayName, type UserWrapper } from "@/common/users/user-wrapper";
import { Live } from "@/live";
import { inject } from "@/registry";
import { Field } from "@/ui/forms/field";
import { Form } from "@/ui/forms/form";
import type { Keepable } from "@/ui/forms/kept-changes";
import { EditedLoginName } from "./edited-login-name";

/** What stands in the fields, by their names: as it was typed, or the ids of what was chosen. */
type Values = Record<string, string | string[]>;

/**
 * Without isListed the listing was not changed, and giveBack then leaves it as it finds it.
 */
interface ProfileChanges extends Changes<Values> {
  isListed?: boolean;
}

/** One person's profile while it is edited. */
export class EditedProfile extends Live implements Keepable {
  private readonly tenant = inject(TenantConfigurationService).getTenantProperties();

  readonly isUserHimself: boolean;
  readonly mayEditNames: boolean;
  readonly mayEditLoginNames = inject(UserService).hasRoleAdmin();

  readonly firstname: Field;
  readonly lastname: Field;
  readonly email: EditedLoginName;
  readonly mobilePhoneNumber: EditedLoginName;
  readonly profileFields: ProfileField[];
  private readonly fields: Record<string, Field>;
  readonly form: Form;
  private readonly before: Values;
  /**
   * The arrow reads both values at each call, which lets this initializer stand although the
   * constructor sets "before" only at its end.
   */
  readonly written = new WrittenTexts(() => ({ before: this.before, after: this.values }));

  /** Whether everybody finds the person in the directory. */
  isListed: boolean;
  private readonly wasListed: boolean;

  constructor(readonly userWrapper: UserWrapper) {
    super();
    const { user } = userWrapper;
    this.isUserHimself = user.id === inject(UserService).getUserId();
    this.mayEditNames = inject(AppSystemService).isProtectedButAllowedForCurrentUser(
      this.tenant.userChangeNameProtection,
      this.isUserHimself,
    );
    this.firstname = this.nameField(user.firstname);
    this.lastname = this.nameField(user.lastname);
    this.email = this.makeEmail();
    this.mobilePhoneNumber = this.makeMobilePhoneNumber();
    this.profileFields = makeProfileFields(user, {
      isUserHimself: this.isUserHimself,
      onChange: (profileField) => this.listIfAsked(profileField),
    });
    // The record stores the opposite, so a person without the flag counts as listed.
    this.isListed = this.wasListed = !user.notSearchable;
    // These names are also the keys in Values, and a company's own field with the id 7 gets the
    // name custom7. The prefix keeps such ids apart from the four fixed names.
    this.fields = {
      firstname: this.firstname,
      lastname: this.lastname,
      email: this.email.field,
      mobilePhoneNumber: this.mobilePhoneNumber.field,
      ...Object.fromEntries(this.profileFields.map(({ id, field }) => [`custom${id}`, field])),
    };
    this.form = new Form(...Object.values(this.fields));
    // Has to come last, since the getter reads both the fields and the profile fields.
    this.before = this.values;
  }

  get values(): Values {
    const typed = Object.entries(this.fields).map(([name, field]) => [name, field.typed]);
    const chosen = this.profileFields
      .filter(({ config }) => config.type === "multi-select")
      .map((field) => [`custom${field.id}`, field.chosen]);
    // Of two entries with the same name the later one wins. A multi-select field is therefore
    // represented by the ids that were chosen, not by its typed text.
    return Object.fromEntries([...typed, ...chosen]);
  }

  /** Where everybody is listed anyway, nobody is asked. */
  get mayChangeListing(): boolean {
    // Somebody who was not listed at the start may change that even where the company does not
    // offer the choice.
    return Boolean(this.tenant.userNotSearchable) || !this.wasListed;
  }

  /** What was changed here, laid over the record as it is now: others may have changed more. */
  get changes(): ProfileToSave {
    const { user } = this.userWrapper;
    // Undefined stands for "not touched" and lets the record's value through at each ??. An
    // emptied field gives an empty text instead, which ?? keeps, so a value can be deleted.
    const changed = (field: Field) => (field.hasNewValue() ? field.value.trim() : undefined);
    const names = {
      firstname: changed(this.firstname) ?? user.firstname ?? "",
      lastname: changed(this.lastname) ?? user.lastname ?? "",
    };
    // The listing follows the same rule as the texts: if it was not switched here, the record
    // decides. Somebody listed at the start whose record now says notSearchable is sent as not
    // searchable.
    return {
      ...names,
      // Some have no other name, and may not give themselves one.
      alias: generateUserDisplayName({ ...names, alias: user.alias }, "last-first"),
      email: changed(this.email.field) ?? user.email,
      mobilePhoneNumber: changed(this.mobilePhoneNumber.field) ?? user.mobilePhoneNumber,
      searchable: this.isListed === this.wasListed ? !user.notSearchable : this.isListed,
      customFields: valuesToStore(this.profileFields, user),
    };
  }

  get hasChanges(): boolean {
    return this.form.hasNewValues() || this.isListed !== this.wasListed;
  }

  takeChanges(): ProfileChanges {
    // Only touched fields are taken along. If just the first name was typed, both halves hold that
    // one name, and the rest comes from the newer record later.
    const changed = Object.keys(this.fields).filter((name) => this.fields[name]!.hasNewValue());
    const changesIn = (values: Values) =>
      Object.fromEntries(changed.map((name) => [name, values[name]!]));
    return {
      before: this.written.withOrigins(changesIn(this.before)),
      after: changesIn(this.values),
      isListed: this.isListed === this.wasListed ? undefined : this.isListed,
    };
  }

  giveBack({ before, after, isListed }: ProfileChanges): void {
    this.written.join({ before, after });
    // A list of chosen ids becomes one text with commas: ["34", "345"] is typed as "34,345".
    for (const [name, value] of Object.entries(after)) {
      // The company may have fewer fields by now.
      this.fields[name]?.type(String(value));
      this.fields[name]?.leave();
    }
    // Set after the fields, so that a listing taken along has the last word over what a chosen
    // value may have switched on. A false survives the ??, which replaces only a missing value.
    this.isListed = isListed ?? this.isListed;
  }

  reset(): void {
    for (const field of Object.values(this.fields)) field.reset();
    this.written.forget();
    // Comes after the fields for the same reason as in giveBack: a change of a profile field can
    // switch the listing on.
    this.isListed = this.wasListed;
  }

  /** Resolves when the back end has said of every new value whether it is free. */
  async checked(): Promise<void> {
    const asked = [this.email, this.mobilePhoneNumber, ...this.profileFields];
    await Promise.all(asked.map((one) => one.checked()));
  }

  private nameField(name = ""): Field {
    // Blanks around the name do not count, so " M " is too short. Whoever may not change names
    // passes with any length; otherwise a person whose record lacks a last name could never save
    // the rest.
    const length = (value: string) => !this.mayEditNames || value.trim().length >= 2;
    return new Field(name, { rules: { length } });
  }

  private makeEmail(): EditedLoginName {
    const { id, email = "" } = this.userWrapper.user;
    return new EditedLoginName(id, email, {
      isRequired: this.isNeeded(email),
      isValid: (value) => inject(VlEmailService).isValidEmailAddress(value),
      findOwner: (value) => inject(UserSearchService).findUserByEmailAddress(value),
      // Some keyboards put a blank after an address that they complete.
      write: (typed) => typed.trim(),
    });
  }

  private makeMobilePhoneNumber(): EditedLoginName {
    const { id, mobilePhoneNumber = "" } = this.userWrapper.user;
    const phone = inject(VlPhoneNumberService);
    // A text that cannot be formatted stays as it was typed, so it remains in the field and the
    // rule on valid numbers can judge it.
    const write = (typed: string) => phone.getFormattedPhoneNumber(typed) ?? typed;
    // The initial number goes through the same formatting as typed ones. Otherwise the old number,
    // typed again, would differ from the initial one and be treated as new.
    return new EditedLoginName(id, write(mobilePhoneNumber), {
      isRequired: this.isNeeded(mobilePhoneNumber),
      isValid: (value) => phone.isValidMobilePhoneNumber(value),
      findOwner: (value) => inject(UserSearchService).findUserByMobilePhoneNumber(value),
      write,
    });
  }

  /** Who has registered with it would no longer get in without. */
  private isNeeded(loginName: string): boolean {
    // Judged by what the record held when the profile was opened: a confirmed person with an
    // address but no number must keep the address and may leave the number empty.
    return loginName !== "" && this.userWrapper.smallProfile.isConfirmed;
  }

  /** Some values say of those who have them that they want to be found. */
  private listIfAsked({ attributes, chosen }: ProfileField): void {
    const isAsked = attributes.some(
      (attribute) =>
        attribute.executeFunctionEnableFlagCanBeFoundByAllUsers &&
        chosen.includes(attribute.multiSelectAttributeId),
    );
    // Only ever switches the listing on. Taking the value away again does not undo it.
    if (isAsked) this.isListed = true;
  }
}
