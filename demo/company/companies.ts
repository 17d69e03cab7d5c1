import type { TenantProperties } from "../../app/common/tenant/tenant-properties";

export interface Company {
  properties: TenantProperties;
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
  return [
    {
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
        ...EVERY_MODULE,
      },
    },
    {
      properties: {
        appKey: "corvane",
        tenantKey: "lindqvist",
        tenantName: "lindqvist",
        title: "Lindqvist Bakery",
        primaryColor: "#8a4b12",
        secondaryColor: "#35618e",
        ...EVERY_MODULE,
        tenantSwitchEnabled: true,
      },
    },
    {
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
