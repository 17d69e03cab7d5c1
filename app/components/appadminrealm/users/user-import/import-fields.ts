/*
 * Builds the list of fields that a column of an import file can be assigned to. The fixed fields
 * come from a table; loadImportFields gives each its description and a set of names, gathered from
 * the table and from the texts of the available languages. The custom profile fields follow,
 * brought into the same shape. Names pass through one helper, so that both kinds can be compared
 * with a column's heading in the same way.
 */
import { markRaw } from "vue";
import { t, type TextKey } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { AppSystemService, type NamedProfileField } from "@/base/tenant/app-system.service";
import type { ImportFieldType } from "@/common/users/user-import";
import { inject } from "@/registry";

/** What a column can be assigned to. */
export interface ImportField {
  /** Tells it from the others. That of the first one, which imports nothing, is empty. */
  value: string;
  /**
   * The text for people. The preview in step 3 also puts columns together by it.
   */
  description: string;
  /**
   * Differs among the fixed fields, while custom fields share CUSTOM_FIELD and are told apart by
   * value.
   */
  type: ImportFieldType;
  profileField?: NamedProfileField;
  /** Names of columns that mean it, in small letters. */
  names: ReadonlySet<string>;
  /** What they are. */
  emptyCells?: "error" | "warning";
  /** Without it, there is no import. */
  isRequired?: boolean;
  isRecommended?: boolean;
}

interface StandardField extends Pick<ImportField, "value" | "type" | "emptyCells" | "isRequired"> {
  /**
   * Stays a key here, because the table is made when the module loads; it becomes the description
   * in loadImportFields.
   */
  text: TextKey;
  names?: string[];
  /** They name it, too, in every language. */
  texts?: TextKey[];
}

/**
 * The order is kept in the list that is offered, so the entry that imports nothing has to stay
 * first.
 */
const STANDARD_FIELDS: StandardField[] = [
  { value: "", type: "NO_MAPPING", text: "users.label.possible-fields.do_not_import" },
  {
    value: "id",
    type: "ID",
    text: "users.label.possible-fields.unique_id",
    names: ["id", "identifier"],
    emptyCells: "warning",
  },
  {
    value: "action",
    type: "ACTION",
    text: "users.label.possible-fields.action",
    names: ["action"],
    texts: ["common.label.action"],
  },
  {
    value: "language",
    type: "LANGUAGE",
    text: "users.label.possible-fields.language",
    names: ["language"],
    texts: ["common.label.language"],
    emptyCells: "error",
  },
  {
    value: "login-email-address",
    type: "LOGIN_EMAIL_ADDRESS",
    text: "users.label.possible-fields.login_email_address",
    names: [
      ...["email", "e-mail", "login email", "login-e-mail", "login e-mail"],
      ...["email-address", "email address", "e-mail address", "e-mail-address"],
      ...["e-mail-adresse", "e-mail adresse", "email-adresse", "email adresse"],
    ],
    texts: ["common.label.email", "userprofile.label.useremail"],
  },
  {
    value: "login-phone-number",
    type: "LOGIN_MOBILE_PHONE_NUMBER",
    text: "users.label.possible-fields.login_phone_number",
    names: [
      ...["phone number", "phone", "mobile number", "login phone number", "mobilephonenumber"],
      ...["telefonnummer", "telefon", "login-telefonnummer", "login telefonnummer"],
    ],
    texts: ["common.label.phone_no", "userprofile.label.userphone"],
  },
  {
    value: "firstname",
    type: "FIRSTNAME",
    text: "users.label.possible-fields.firstname",
    names: [
      ...["firstname", "first_name", "first name", "givenname", "given_name", "given name"],
      "vorname",
    ],
    texts: ["common.label.givenname"],
  },
  {
    value: "lastname",
    type: "LASTNAME",
    text: "users.label.possible-fields.lastname",
    names: [
      ...["lastname", "last_name", "last name", "surname", "sur_name", "sur name"],
      "nachname",
    ],
    texts: ["common.label.surname"],
    emptyCells: "error",
    isRequired: true,
  },
];

/** All that a column can be assigned to, in the order in which it is offered. */
export async function loadImportFields(): Promise<ImportField[]> {
  const languages = inject(VlLanguageService);
  // The texts of all languages are needed, not just those of the current one: the headings of a
  // file may be in another language than the page.
  const textsOfLanguages = await Promise.all(
    languages.getAvailableLanguages().map(({ key }) => languages.textsFor(key)),
  );
  const standard = STANDARD_FIELDS.map(({ text, names = [], texts = [], ...field }) => {
    // Each key is looked up in each language: two keys in ten languages give twenty names, and the
    // set drops those that are equal.
    const translated = texts.flatMap((key) => textsOfLanguages.map((textOf) => textOf(key)));
    return { ...field, description: t(text), names: nameSet([...names, ...translated]) };
  });
  const profileFields = inject(AppSystemService).getUserProfileCustomFields();
  // Vue makes no reactive proxies of raw objects, so a field stays the same object wherever it is
  // handed on.
  return [...standard, ...profileFields.map(toImportField)].map(markRaw);
}

/**
 * With the id 13 and the names { en: "Birthday" }, the field answers to "birthday" and "custom13".
 * Only a field with a refId is recommended and warns of empty cells.
 */
function toImportField(profileField: NamedProfileField): ImportField {
  const { customFieldId, customFieldConfigDisplayName, names, refId } = profileField;
  return {
    value: customFieldId,
    description: customFieldConfigDisplayName,
    type: "CUSTOM_FIELD",
    profileField,
    names: nameSet([...Object.values(names), `custom${customFieldId}`]),
    emptyCells: refId ? "warning" : undefined,
    isRecommended: refId,
  };
}

/**
 * Empty texts are dropped, so a column without a heading matches no field by its name. What is
 * looked up in the set must be in small letters, too.
 */
function nameSet(names: string[]): Set<string> {
  return new Set(names.filter(Boolean).map((name) => name.toLowerCase()));
}
