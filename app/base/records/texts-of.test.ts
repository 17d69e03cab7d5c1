/*
 * Puts one marker text wherever somebody types, in records of many kinds, and compares each record
 * with an empty one. As often as the marker occurs in the JSON, so many changed texts must be
 * found, each equal to it. Typed text that is taken for a choice makes the list too short, and a
 * choice that is taken for words puts a foreign string into it.
 */
import { expect, test } from "vitest";
import { changedTexts } from "./texts-of";

/** Stands wherever people write. Everything else in these records is chosen, or comes from the back end. */
const W = "Pier 4";
/**
 * Adds two to the expected count wherever it is used.
 */
const texts = { en: W, id: W };

// Strings are passed over for several reasons: the name of the field, as with primaryColorLight or
// customFieldId; their form, as with a date or the place in custom15; being the id of a choice, as
// with "c1"; or standing directly in a list, as in custom13.
test.each([
  [
    "the company",
    { title: W, docURL: W, supportEmail: W, supportPhone: W, emailWhitelistRegex: W },
    { iconURL: "https://a.example/b.png", primaryColorLight: "#aa3311", colorScheme: "5" },
    { themeDesktop: "LIGHT", requiredStoreType: "PUBLIC_STORE", languageTranslations: ["en"] },
    { frontendProperties: { defaultFont: "Inter", headingFontVariant: "700" } },
  ],
  [
    "the directory of its accounts",
    { tenantId: W, clientId: W, mappingAdmin: W, defaultLoginLabel: texts, cloud: "german" },
  ],
  [
    "a profile field",
    {
      customFieldId: "12",
      names: texts,
      type: "date",
      emoji: "🎂",
      outboundAuthenticationMapping: W,
    },
    { notification: { show: true, effect: "confetti", text: texts }, readProtection: ["ADMIN"] },
    {
      multiSelectAttributes: [
        { multiSelectAttributeId: "7", names: texts, imageUrls: { en: "/a" } },
      ],
    },
  ],
  [
    "a profile",
    { firstname: W, email: W, custom12: W, custom13: ["7", "8"], custom14: "1990-04-01" },
    { custom15: '{"latitude":38.72,"displayName":"Lisboa"}' },
  ],
  [
    "an entry of a calendar",
    {
      calendarId: "c1",
      typeId: "3",
      names: texts,
      locations: texts,
      start: "2026-05-01T08:00:00Z",
    },
    { recurring: { repeat: "weekly", weekDays: "MO,WE", until: "2026-06-01" } },
  ],
  [
    "a location",
    { typeId: "3", infos: { en: { title: W, address: W, phone: W, email: W, link: W } } },
  ],
  ["a quick link", { names: texts, urls: texts, imageBase64: "data:image/png;base64,AA==" }],
  ["a kind of dispatch", { title: texts, documentMarker: W, customFieldId: "12" }],
  [
    "a file",
    { title: W, comment: W, dueDate: "2026-05-01T08:00:00Z", reminders: [{ hours: "48" }] },
  ],
  [
    "an event",
    { name: W, description: W, state: "VOTE", price: { amount: 5, currency: "EUR" } },
    { possibleLocations: [{ tempId: "9f", location: W }], publishTimezone: "Europe/Berlin" },
    {
      reminder: {
        voteTimeLimit: "2026-05-01T08:00:00Z",
        voteReminders: [{ hours: 4, message: texts }],
      },
    },
  ],
  ["a group", { name: W, description: W, options: { color: "2" } }],
  [
    "a form",
    { title: texts, type: "survey", flowType: "LEVEL_ONE", flowState: "L1" },
    {
      items: [
        { notPersistedClientId: 1, type: "TEXT", title: texts, value: W, lowerBoundString: "1" },
        {
          notPersistedClientId: 2,
          type: "DROP_DOWN",
          otherValue: W,
          value: "c1",
          choices: [{ id: "c1" }],
        },
      ],
    },
  ],
])("of %s, all that is written counts, and nothing that is chosen", (_what, ...parts) => {
  const record = Object.assign({}, ...parts);
  // Splitting gives one piece more than there are markers. A kind of dispatch has two in its title
  // and one in documentMarker: four pieces, so three texts.
  const written = JSON.stringify(record).split(W).length - 1;
  const found = [...changedTexts({}, record).values()].map(({ is }) => is);
  expect(found).toEqual(Array(written).fill(W));
});
