/*
 * Fills a World with dispatches that seem to have been sent over the past months. The three
 * definitions are added first, since mappings refer to them by id. A dispatch then goes through
 * add mapping, add files and deliver, in that order. No recipient is passed along: the file names
 * have to carry an identifier where the marker settings of their definition expect it.
 */
import { omit } from "../../app/base/utils/omit";
import type { NewDispatchDefinition } from "../../app/common/document-dispatch/dispatch";
import { documentsOf } from "../document/documents";
import { FIELD } from "../tenant/profile-fields";
import { restrictionTo } from "../user/restrictions";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import type { Dispatches, KeptDefinition } from "./dispatches";
import { makePdf } from "./pdf";

const DAY = 24 * 3_600_000;
/** What is older has been opened. In days. */
const LATELY = 30;

const SETTINGS = { important: false, notification: { push: true, email: false, badge: true } };

/**
 * The order counts: addFirstDispatches takes the three definitions apart by their place in this
 * list.
 */
const FIRST: Omit<NewDispatchDefinition, "ownerRestriction">[] = [
  {
    ...SETTINGS,
    title: { en: "Payslips", de: "Gehaltsabrechnungen" },
    description: {
      en: "Every file goes to the person whose personnel number stands at the end of its name.",
      de: "Jede Datei geht an die Person, deren Personalnummer am Ende des Namens steht.",
    },
    customFieldId: FIELD.personnelNumber,
    documentMarker: "_",
    documentMarkerPrefixEnabled: false,
    documentsProtected: true,
  },
  {
    ...SETTINGS,
    title: { en: "Certificates", de: "Zertifikate" },
    description: {
      en: "The number of the training passport comes first: T3007-forklift.pdf",
      de: "Zuerst steht die Nummer des Schulungspasses: T3007-stapler.pdf",
    },
    customFieldId: FIELD.trainingPassport,
    documentMarker: "-",
    documentMarkerPrefixEnabled: true,
  },
  {
    ...SETTINGS,
    title: { en: "Tax papers", de: "Steuerunterlagen" },
    description: {},
    customFieldId: "",
    documentMarker: "_",
    documentMarkerPrefixEnabled: false,
    documentsProtected: true,
    important: true,
  },
];

/** The administrator and the superior send all three kinds, and have done so before. */
export function addFirstDispatches(dispatches: Dispatches, world: World): void {
  const people = world.usersOf("corvane");
  const ada = world.named("ada");
  const ownerRestriction = restrictionTo(world, "ada, samir");
  const [payslips, certificates, taxPapers] = FIRST.map((definition, index) =>
    dispatches.addDefinition({ ...definition, ownerRestriction, position: index + 1 }, ada),
  ) as [KeptDefinition, KeptDefinition, KeptDefinition];
  payslips.favoriteOf.add(ada.id);

  const send = (
    { definition }: KeptDefinition,
    title: { en: string; de: string },
    daysAgo: number,
    files: [filename: string, ...lines: string[]][],
  ) => {
    // A mapping takes over the settings of its definition, but the position just orders the
    // definitions among themselves.
    const settings = omit(definition, "position");
    const mapping = { ...settings, title, description: {}, dispatchDefinitionId: definition.id };
    const kept = dispatches.addMapping(mapping, ada);
    for (const [filename, ...lines] of files) {
      dispatches.addEntry(kept, { filename, data: makePdf([filename, ...lines]) }, ada);
    }
    // Delivers once all files are in, dated back by daysAgo, and hands over the documents that
    // came of it.
    for (const { documentGalleryId, userId } of dispatches.deliver(
      kept,
      new Date(Date.now() - daysAgo * DAY),
    )) {
      const { record } = documentsOf(world).get(documentGalleryId)!;
      // The payslips are 70, 40 and 10 days old, so just the newest stay unread. Certificates at
      // 60 days and tax papers at 290 count as opened.
      if (daysAgo > LATELY) record.reads!.push({ userId: userId! });
    }
  };

  // Not everybody of a large company: it would take its time at every start.
  const paid = people.slice(0, 60);
  const nameOf = ({ firstname, lastname }: DemoUser) => `${firstname} ${lastname}`;
  send(
    taxPapers,
    { en: "Wage tax 2025", de: "Lohnsteuer 2025" },
    290,
    paid.map((person) => [`wage-tax-2025_${person.id}.pdf`, nameOf(person)]),
  );
  // With this definition the number stands before the marker and the first dash counts, so the
  // dash within "first-aid" does no harm.
  send(
    certificates,
    { en: "First aid, autumn", de: "Erste Hilfe, Herbst" },
    60,
    paid
      .slice(0, 12)
      .map((person) => [
        `${person[`custom${FIELD.trainingPassport}`]}-first-aid.pdf`,
        nameOf(person),
      ]),
  );
  // Counts down so that the oldest month is sent first.
  for (let monthsAgo = 3; monthsAgo > 0; monthsAgo--) {
    const month = new Date();
    // The day has to be set before going back: on 31 May, three months back would be 31 February,
    // which rolls over into March.
    month.setUTCDate(1);
    // A month below zero rolls into the year before: in January, 0 - 1 gives December.
    month.setUTCMonth(month.getUTCMonth() - monthsAgo);
    const nameIn = (language: string) =>
      month.toLocaleDateString(language, { month: "long", year: "numeric", timeZone: "UTC" });
    // Keeps year and month, such as 2026-03. The number is read from behind the last underscore,
    // so the parts before it don't disturb.
    const key = month.toISOString().slice(0, 7);
    const numbers = paid.map((person) => [
      `payslip_${key}_${person[`custom${FIELD.personnelNumber}`]}.pdf`,
      nameOf(person),
    ]) as [string, string][];
    // Somebody had left before.
    if (monthsAgo === 2) numbers.push([`payslip_${key}_10999.pdf`, "Somebody who has left"]);
    send(payslips, { en: nameIn("en"), de: nameIn("de") }, 30 * monthsAgo - 20, numbers);
  }
}
