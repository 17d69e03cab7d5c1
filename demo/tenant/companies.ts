/*
 * Builds the companies of the demo, each with its properties, user groups and legal texts. They
 * share one appKey and differ by tenantKey, which tenantName repeats. Two are written with profile
 * fields and one with minimal properties, while company fills in the common part for the others.
 * Switches that several companies have in common come from EVERY_MODULE by spreading.
 */
import type { LegalTexts } from "../../app/base/tenant/tenant-data.service";
import type { CustomFieldConfig, TenantProperties } from "../../app/base/tenant/tenant-properties";
import type { UserGroup } from "../../app/common/users/user-group";
import { makeUserGroups } from "../user/first-user-groups";
import { FIELD, makeProfileFields } from "./profile-fields";

export interface Company {
  properties: TenantProperties;
  /**
   * Empty for a company without groups, never absent.
   */
  userGroups: UserGroup[];
  /** Those that the company has written itself. */
  legalTexts: Partial<Record<"notice" | "term" | "privacy", LegalTexts>>;
}

/**
 * Split at single spaces further down, so a doubled space would yield an empty language code.
 */
const TRANSLATIONS =
  "ar bg cs da de el en es et fi fr hu id it ja ko lt lv nb nl pl pt ro ru sk sl sv tr uk zh";

/**
 * With satisfies, a misspelt switch fails to compile while the object keeps its own exact type.
 * Spreading copies only the reference to languageTranslations, so the companies that use this
 * object share one array; changing it in place for one changes it for the others.
 */
const EVERY_MODULE = {
  groupEnabled: true,
  rapidGroupEnabled: true,
  taskEnabled: true,
  calendarEnabled: true,
  mapEnabled: true,
  formEnabled: true,
  campaignEnabled: true,
  surveyEnabled: true,
  userDirectoryEnabled: true,
  documentDispatchEnabled: true,
  languageTranslationEnabled: true,
  aiEnabled: true,
  languageTranslations: TRANSLATIONS.split(" "),
} satisfies Partial<TenantProperties>;

/** The identity provider stands beside the demo back end, wherever that is. */
export const BACK_END = "{back-end}";
const COMPANY_LOGIN = `${BACK_END}/service/identity-provider/v1`;

/** The demo company, and more that show other sides of the app. */
export function makeCompanies(): Company[] {
  // Made once and used twice below, for the user groups and for the profile fields of the same
  // company, so both start from the same departments and places. Departments are pairs of an
  // English and a German name; places have one name for both languages.
  const profileFields = makeProfileFields(
    [
      ["Customer Service", "Kundenservice"],
      ["Engineering", "Entwicklung"],
      ["Finance", "Finanzen"],
      ["IT", "IT"],
      ["Logistics", "Logistik"],
      ["Management", "Geschäftsleitung"],
      ["People & Culture", "Personal & Kultur"],
      ["Production", "Produktion"],
      ["Sales", "Vertrieb"],
    ],
    ["Gdańsk", "Hamburg", "Lisbon", "Toronto"],
  );
  // A later property wins over an earlier one, so a company that differs from EVERY_MODULE has to
  // say so after the spread. Modules that are neither spread nor named stay undefined: Old Harbour
  // names none, Quarry & Sons three. In the sign-in addresses only the parts with a dollar sign
  // are filled in here; the parts in plain braces, such as {state}, remain in the text as they
  // are.
  return [
    {
      userGroups: makeUserGroups(profileFields),
      legalTexts: {},
      properties: {
        appKey: "corvane",
        tenantKey: "corvane",
        tenantName: "corvane",
        title: "Corvane",
        primaryColor: "#1f6f5c",
        secondaryColor: "#c2541d",
        colorScheme: "1",
        registrationWithEmailAllowed: true,
        smsSelfRegistrationEnabled: true,
        smsInvitationEnabled: true,
        inviteNotRegisteredUsersProtection: ["SUPERIOR"],
        tenantSwitchEnabled: true,
        supportEmail: "support@corvane.example",
        supportPhone: "+49 30 23125 014",
        webURL: BACK_END,
        appInfosUrl: "https://corvane.example/app",
        docURL: "https://corvane.example/help",
        deactivateUserSuperiorEnabled: true,
        createSurveyTemplateSuperiorEnabled: true,
        reportUserEnabled: true,
        blockingUserEnabled: true,
        profileAsIdCardEnabled: true,
        gatewayEnabled: true,
        maxCustomFields: 30,
        tenantConfigProfileFieldResponseList: profileFields,
        ...EVERY_MODULE,
      },
    },
    {
      userGroups: [],
      legalTexts: {},
      properties: {
        appKey: "corvane",
        tenantKey: "lindqvist",
        tenantName: "lindqvist",
        title: "Lindqvist Bakery",
        primaryColor: "#8a4b12",
        secondaryColor: "#35618e",
        tenantConfigProfileFieldResponseList: makeProfileFields(
          [
            ["Bakery", "Backstube"],
            ["Management", "Leitung"],
            ["Shop", "Laden"],
          ],
          ["Lund", "Malmö"],
        ).map(askedAtRegistration),
        ...EVERY_MODULE,
        tenantSwitchEnabled: true,
        explicitConfirmationOfLegalDocuments: true,
      },
    },
    {
      userGroups: [],
      legalTexts: {},
      properties: {
        appKey: "corvane",
        tenantKey: "oldharbour",
        tenantName: "oldharbour",
        title: "Old Harbour",
        primaryColor: "#345c7c",
        secondaryColor: "#a03c3c",
        suspendedEnabled: true,
      },
    },
    // Shows nothing to visitors: what they could see is switched off.
    company("quarry", "Quarry & Sons", {
      primaryColor: "#4d5560",
      secondaryColor: "#b0701c",
      groupEnabled: true,
      rapidGroupEnabled: true,
      taskEnabled: true,
    }),
    // People sign in with their company account; guests have a password.
    company("northgate", "Northgate", {
      primaryColor: "#4a3f8f",
      secondaryColor: "#0f766e",
      outboundAuthenticationLoginEnabled: true,
      appLoginEnabled: true,
      outboundAuthenticationUrlAuthorize: `${COMPANY_LOGIN}/authorize?redirect_uri={redirect_uri}&state={state}&nonce={nonce}`,
      outboundAuthenticationUrlLogout: `${COMPANY_LOGIN}/logout?post_logout_redirect_uri={post_logout_redirect_uri}`,
      outboundAuthenticationLanguages: {
        en: { outboundLoginLabel: "Northgate account", defaultLoginLabel: "Sign in as a guest" },
        de: { outboundLoginLabel: "Northgate-Konto", defaultLoginLabel: "Als Gast anmelden" },
      },
      ...EVERY_MODULE,
    }),
  ];
}

/**
 * The spread comes last, so more can replace even the title or the appKey. Groups and legal texts
 * are new objects on each call and are not shared between companies.
 */
function company(tenantKey: string, title: string, more: Partial<TenantProperties>): Company {
  return {
    userGroups: [],
    legalTexts: {},
    properties: { appKey: "corvane", tenantKey, tenantName: tenantKey, title, ...more },
  };
}

/** Whoever registers proves to be meant by the personnel number, and may correct it afterwards. */
function askedAtRegistration(field: CustomFieldConfig): CustomFieldConfig {
  // Other fields pass through as the same object, which makes this fit for map over a whole list.
  if (field.customFieldId !== FIELD.personnelNumber) return field;
  // A copy, so the field that was passed in keeps its settings. The empty writeProtection replaces
  // whatever list the field had, where a merge would have kept its entries.
  return { ...field, multiFactorAuth: true, writeProtection: [] };
}
