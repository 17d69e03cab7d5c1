/*
 * Builds the list of custom profile fields for a demo company, and translates names of choices
 * into the text that is stored for a person. The list is put together from field, which fills in
 * plain defaults, and choiceField, which adds numbered values on top. Value ids are computed from
 * the field's number and the value's place, so the order of the entries decides them. valueIds
 * leads from English names back to those ids.
 */
import type {
  CustomFieldConfig,
  MultiSelectAttribute,
} from "../../app/base/tenant/tenant-properties";

/** The profile fields of the demo companies, by what they hold. */
export const FIELD = {
  department: "1",
  job: "2",
  site: "3",
  birthday: "4",
  officePhone: "5",
  personnelNumber: "6",
  duties: "7",
  courseUntil: "8",
  weeklyHours: "9",
  privateEmail: "10",
  webPage: "11",
  visitingCard: "12",
  homeTown: "13",
  trainingPassport: "14",
} as const;

/** A text in English and German. */
type Text = [en: string, de: string];

/**
 * The place in this list makes the id: 701 for the first, 704 for the last. The first entry also
 * decides for whom the course date is visible, so a new duty belongs at the end.
 */
const DUTIES: Text[] = [
  ["First aider", "Ersthelfer"],
  ["Fire warden", "Brandschutzhelfer"],
  ["Works council", "Betriebsrat"],
  ["Line manager", "Führungskraft"],
];

/** Nobody appoints themselves; who leads others is a superior in the app, too. */
const APPOINTED: Record<string, Partial<MultiSelectAttribute>> = {
  "Works council": {
    writeProtection: ["ADMIN"],
    executeFunctionEnableFlagCanBeFoundByAllUsers: true,
  },
  "Line manager": { writeProtection: ["ADMIN"], executeFunctionSetRoleSuperior: true },
};

export function makeProfileFields(departments: Text[], sites: string[]): CustomFieldConfig[] {
  const siteNames = sites.map((site): Text => [site, site]);
  // Made ahead of the list, because the course date below refers to the id of its first value,
  // 701.
  const duties = choiceField(FIELD.duties, ["Duties", "Aufgaben im Betrieb"], DUTIES);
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
    duties,
    {
      ...field(FIELD.courseUntil, "date", [
        "First-aid course valid until",
        "Erste-Hilfe-Kurs gültig bis",
      ]),
      mandatory: true,
      visibility: { [FIELD.duties]: [duties.multiSelectAttributes![0]!.multiSelectAttributeId] },
    },
    field(FIELD.weeklyHours, "number", ["Weekly hours", "Wochenstunden"]),
    {
      ...field(FIELD.privateEmail, "email", ["Private email", "Private E-Mail"]),
      readProtection: ["ADMIN_AND_SELF"],
    },
    field(FIELD.webPage, "url", ["Web page", "Internetseite"]),
    field(FIELD.visitingCard, "qr-code", ["Visiting card", "Visitenkarte"]),
    field(FIELD.homeTown, "longitude-latitude", ["Rides to work from", "Fährt zur Arbeit aus"]),
    {
      ...field(FIELD.trainingPassport, "text", ["Training passport", "Schulungspass"]),
      unique: true,
      readProtection: ["ADMIN_AND_SELF"],
      writeProtection: ["ADMIN"],
    },
  ];
}

/** The stored text of the values with these English names. A name that the field lacks is left out. */
export function valueIds(
  fields: CustomFieldConfig[] = [],
  fieldId: string,
  names: string[],
): string {
  const field = fields.find(({ customFieldId }) => customFieldId === fieldId);
  // The result follows the order of the field, not of the names: "Fire warden" and "First aider"
  // give "701,702". An unknown field gives an empty text.
  const chosen = field?.multiSelectAttributes?.filter((value) => names.includes(value.names.en!));
  return (chosen ?? []).map((value) => value.multiSelectAttributeId).join(",");
}

/**
 * The number in the id doubles as the position, so field "9" gets position 9. Callers change a
 * default by spreading this record first and naming their own value after it.
 */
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

/**
 * Values are numbered from the field's hundred: the second value of field "3" gets 3 * 100 + 1 + 1
 * = 302. More than 100 values would run into the hundred of the next field. Extras from APPOINTED
 * are found by the English name, so renaming a duty there and not here loses them.
 */
function choiceField(customFieldId: string, title: Text, values: Text[]): CustomFieldConfig {
  return {
    ...field(customFieldId, "multi-select", title),
    multiSelectAttributes: values.map(([en, de], index) => ({
      // No two values of a company share an id.
      multiSelectAttributeId: String(Number(customFieldId) * 100 + index + 1),
      names: { en, de },
      position: index + 1,
      ...APPOINTED[en],
    })),
  };
}
