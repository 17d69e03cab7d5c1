import type { TenantProperties } from "../../app/common/tenant/tenant-properties";
import type { UserGroup } from "../../app/common/users/user-group";
import { makeProfileFields } from "./profile-fields";
import { makeUserGroups } from "./user-groups";

export interface Company {
  properties: TenantProperties;
  userGroups: UserGroup[];
}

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
} satisfies Partial<TenantProperties>;

/** The demo company, and three more that show other sides of the app. */
export function makeCompanies(): Company[] {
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
  return [
    {
      userGroups: makeUserGroups(profileFields),
      properties: {
        appKey: "corvane",
        tenantKey: "corvane",
        tenantName: "corvane",
        title: "Corvane",
        primaryColor: "#1f6f5c",
        secondaryColor: "#c2541d",
        registrationWithEmailAllowed: true,
        tenantSwitchEnabled: true,
        supportEmail: "support@corvane.example",
        supportPhone: "+49 30 23125 014",
        tenantConfigProfileFieldResponseList: profileFields,
        ...EVERY_MODULE,
      },
    },
    {
      userGroups: [],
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
        ),
        ...EVERY_MODULE,
        tenantSwitchEnabled: true,
      },
    },
    {
      userGroups: [],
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
  ];
}
