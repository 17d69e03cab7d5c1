import type { CustomFieldConfig } from "../../app/common/tenant/tenant-properties";

/** The profile fields of the demo companies, by what they hold. */
export const FIELD = {
  department: "1",
  job: "2",
  site: "3",
  birthday: "4",
  officePhone: "5",
  personnelNumber: "6",
  duties: "7",
} as const;

/** A text in English and German. */
type Text = [en: string, de: string];

const DUTIES: Text[] = [
  ["First aider", "Ersthelfer"],
  ["Fire warden", "Brandschutzhelfer"],
  ["Works council", "Betriebsrat"],
];

export function makeProfileFields(departments: Text[], sites: string[]): CustomFieldConfig[] {
  const siteNames = sites.map((site): Text => [site, site]);
  return [
    choiceField(FIELD.department, ["Department", "Abteilung"], departments),
    field(FIELD.job, "text", ["Job title", "Position"]),
    choiceField(FIELD.site, ["Site", "Standort"], siteNames),
    {
      ...field(FIELD.birthday, "date", ["Birthday", "Geburtstag"]),
      emoji: "🎂",
      notification: {
        show: true,
        effect: "confetti",
        text: { en: "Happy birthday!", de: "Alles Gute zum Geburtstag!" },
      },
    },
    field(FIELD.officePhone, "tel", ["Office phone", "Telefon im Büro"]),
    {
      ...field(FIELD.personnelNumber, "text", ["Personnel number", "Personalnummer"]),
      unique: true,
      refId: true,
      readProtection: ["ADMIN_AND_SELF"],
      writeProtection: ["ADMIN"],
    },
    choiceField(FIELD.duties, ["Duties", "Aufgaben im Betrieb"], DUTIES),
  ];
}

/** The stored text of the values with these English names. A name that the field lacks is left out. */
export function valueIds(
  fields: CustomFieldConfig[] = [],
  fieldId: string,
  names: string[],
): string {
  const field = fields.find(({ customFieldId }) => customFieldId === fieldId);
  const chosen = field?.multiSelectAttributes?.filter((value) => names.includes(value.names.en!));
  return (chosen ?? []).map((value) => value.multiSelectAttributeId).join(",");
}

function field(
  customFieldId: string,
  type: CustomFieldConfig["type"],
  [en, de]: Text,
): CustomFieldConfig {
  return {
    customFieldId,
    type,
    names: { en, de },
    position: Number(customFieldId),
    enabled: true,
    mandatory: false,
    unique: false,
    refId: false,
    multiFactorAuth: false,
  };
}

function choiceField(customFieldId: string, title: Text, values: Text[]): CustomFieldConfig {
  return {
    ...field(customFieldId, "multi-select", title),
    multiSelectAttributes: values.map(([en, de], index) => ({
      // No two values of a company share an id.
      multiSelectAttributeId: String(Number(customFieldId) * 100 + index + 1),
      names: { en, de },
      position: index + 1,
    })),
  };
}
