/*
 * Translates between the tenant properties of the company and the flat record that the page edits,
 * and describes the fields of its form. On the way in, gaps are filled, and the labels are turned
 * from one entry for each language into one record for each button. On the way out they are turned
 * back, and the stored state is needed as well, to tell languages that were removed from languages
 * that were never there.
 */
import type { LanguageContainer } from "@/base/language/vl-language.service";
import type { Oauth2Settings } from "@/base/tenant/tenant-data.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import type { Setting, SettingsSection } from "@/common/administration/setting";
import { BASE_CONFIG } from "@/config";

/** How people sign in with the account that their company has given them. */
interface Directory {
  cloud: string;
  tenantId: string;
  clientId: string;
  /** Can only be set, never read. */
  clientSecret: string;
  mappingAdmin: string;
  mappingSuperior: string;
  /** What stands on the two buttons of the sign-in, by language. */
  defaultLoginLabel: LanguageContainer;
  outboundLoginLabel: LanguageContainer;
}

/**
 * Shared by the tenant and the client identifier. Without as const, the type of control would
 * widen from the literal to string.
 */
const ID = { control: "text", none: "", most: 100, isRequired: true } as const;

/**
 * Shared by both role mappings. Unlike the identifiers, they aren't marked as required, so they
 * may stay empty.
 */
const GROUPS = {
  help: "active-directory.helptext.mapping-roles",
  control: "text",
  none: "",
  most: 400,
} as const;

export const DIRECTORY_SETTINGS: SettingsSection<Directory>[] = [
  {
    title: "common.label.settings",
    settings: [
      {
        label: "active-directory.label.outboundAuthenticationCloud",
        field: "cloud",
        control: "choice",
        none: "global",
        // The value global is also what directoryOf falls back to, so a company without a stored
        // cloud starts with one of these choices.
        choices: () => [
          { value: "global", text: "active-directory.label.nationalCloud.global" },
          { value: "german", text: "active-directory.label.nationalCloud.german" },
        ],
      },
      {
        label: "active-directory.label.outboundAuthenticationTenantId",
        field: "tenantId",
        ...ID,
      },
      {
        label: "active-directory.label.outboundAuthenticationClientId",
        field: "clientId",
        ...ID,
      },
      {
        label: "active-directory.label.outboundAuthenticationClientSecret",
        help: "active-directory.helptext.outboundAuthenticationClientSecret",
        field: "clientSecret",
        control: "text",
        type: "password",
        none: "",
        most: 100,
      },
    ],
  },
  {
    title: "active-directory.label.mapping-roles",
    settings: [
      { label: "active-directory.label.mapping-role-app-admin", field: "mappingAdmin", ...GROUPS },
      {
        label: "active-directory.label.mapping-role-app-superior",
        field: "mappingSuperior",
        ...GROUPS,
      },
    ],
  },
];

/** The buttons of the sign-in, as they are called in one language. */
export function labelSettings(language: string): SettingsSection<Directory>[] {
  // The language goes along as part, because both fields are records by language and not single
  // texts.
  const label = { part: language, control: "text", none: "", most: 100 } as const;
  const settings: Setting<Directory>[] = [
    {
      label: "active-directory.label.defaultLoginLabel",
      field: "defaultLoginLabel",
      placeholder: "active-directory.default.defaultLoginLabel",
      ...label,
    },
    {
      label: "active-directory.label.outboundLoginLabel",
      field: "outboundLoginLabel",
      placeholder: "active-directory.default.outboundLoginLabel",
      ...label,
    },
  ];
  return [{ title: "active-directory.label.login-labels", settings }];
}

/**
 * The secret starts empty whatever the company holds, and toOauth2Settings reads that as not
 * typed.
 */
export function directoryOf(company: TenantProperties): Directory {
  const labels = Object.entries(company.outboundAuthenticationLanguages ?? {});
  // Takes one label out of each language: en with the labels Guests and an empty text gives en:
  // Guests for the first name and en: "" for the second. A language stays as a key even if its
  // label is missing, otherwise it would be lost with the next save.
  const pick = (name: "defaultLoginLabel" | "outboundLoginLabel") =>
    Object.fromEntries(labels.map(([language, label]) => [language, label[name] ?? ""]));
  return {
    cloud: company.outboundAuthenticationCloud || "global",
    tenantId: company.outboundAuthenticationTenantId ?? "",
    clientId: company.outboundAuthenticationClientId ?? "",
    clientSecret: "",
    mappingAdmin: company.outboundAuthenticationMappingAdmin ?? "",
    mappingSuperior: company.outboundAuthenticationMappingSuperior ?? "",
    defaultLoginLabel: pick("defaultLoginLabel"),
    outboundLoginLabel: pick("outboundLoginLabel"),
  };
}

/**
 * The keys of both records together, each once. A language is there as soon as one of them has it,
 * and is gone only when both have lost it.
 */
const languagesOf = ({ defaultLoginLabel, outboundLoginLabel }: Directory) =>
  Object.keys({ ...defaultLoginLabel, ...outboundLoginLabel });

/**
 * As the back end takes them. What is missing, it keeps as it is: the secret, where nobody has typed a new
 * one. Languages are missing only where there have never been any.
 */
export function toOauth2Settings(directory: Directory, present: Directory): Oauth2Settings {
  // These three are taken out because they are sent in another form. The rest is spread into the
  // result as it is.
  const { defaultLoginLabel, outboundLoginLabel, clientSecret, ...settings } = directory;
  // A language that only one of the records has gets an empty text for the other button.
  const labels = languagesOf(directory).map((language) => [
    language,
    {
      defaultLoginLabel: defaultLoginLabel[language] ?? "",
      outboundLoginLabel: outboundLoginLabel[language] ?? "",
    },
  ]);
  // If de was the only language and has been removed, labels is empty but present still has de, so
  // an empty object is sent and the removal is told. If neither side has a language, undefined is
  // sent.
  const hasLanguages = labels.length > 0 || languagesOf(present).length > 0;
  const { serverAppKey, serverTenantKey } = BASE_CONFIG.settings;
  return {
    appKey: serverAppKey,
    tenantKey: serverTenantKey ?? "",
    ...settings,
    clientSecret: clientSecret || undefined,
    languages: hasLanguages ? Object.fromEntries(labels) : undefined,
  };
}
