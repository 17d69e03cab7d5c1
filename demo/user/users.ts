/*
 * Turns the short descriptions of people into full accounts. makeUsers does so for a whole
 * company, joining accountOf, which reads the notes as switches for state and rights, with
 * profileOf, which fills the custom profile fields. makeNewcomer uses accountOf alone, for
 * somebody of whom little is known yet. What needs to be unique, the id and the username, is set
 * last, over the spread parts.
 */
import { randomUUID } from "node:crypto";
import { towns } from "../../app/common/places/own/towns";
import type { PresenceSchedule, User, UserPresence } from "../../app/common/users/user";
import type { Looks } from "../image/pictures/portrait";
import { DEMO_PASSWORD } from "../password";
import { Random } from "../random";
import type { Company } from "../tenant/companies";
import { FIELD, valueIds } from "../tenant/profile-fields";
import type { Person } from "./first-people";

/** A person of a demo company: the record that the app gets, and what only the back end knows. */
export interface DemoUser extends User {
  tenantKey: string;
  password: string;
  /**
   * Both this and lockedUntil go back to 0 when a new password is set.
   */
  wrongPasswords: number;
  lockedUntil: number;
  looks?: Looks;
}

/**
 * Sites that are not listed here get the time of Stockholm, as do newcomers without a site.
 */
const TIMEZONES: Record<string, string> = {
  Gdańsk: "Europe/Warsaw",
  Hamburg: "Europe/Berlin",
  Lisbon: "Europe/Lisbon",
  Toronto: "America/Toronto",
};

const WORKDAY = { from: { hour: 8, minute: 0 }, until: { hour: 17, minute: 0 } };
/**
 * Saturday and Sunday are left out, so the schedule has no hours for them.
 */
const OFFICE_HOURS: PresenceSchedule = {
  monday: WORKDAY,
  tuesday: WORKDAY,
  wednesday: WORKDAY,
  thursday: WORKDAY,
  friday: WORKDAY,
};

/**
 * In milliseconds, to be added to Date.now().
 */
const DAY = 24 * 3_600_000;

/** Gives the people of a company their accounts. Their ids are the prefix and a number from 1. */
export function makeUsers(company: Company, idPrefix: string, people: Person[]): DemoUser[] {
  // Names need to be unique only within one call, as the address also contains the key of the
  // company.
  const taken = new Set<string>();
  return people.map((person, index) => {
    const username = `${freeName(person, taken)}@${company.properties.tenantKey}.example`;
    return {
      ...accountOf(person),
      ...profileOf(company, person, index + 1),
      id: `${idPrefix}${index + 1}`,
      tenantKey: company.properties.tenantKey,
      username,
      email: username,
      emailExists: true,
    };
  });
}

/** The account of somebody who has only just been invited, or has only just asked. */
export function makeNewcomer(
  tenantKey: string,
  person: Pick<Person, "language"> & Partial<Person>,
): DemoUser {
  // Blanks for what accountOf reads. The person is spread after them, so whatever is known wins,
  // including notes that replace "created".
  const nobody = { firstname: "", lastname: "", job: "", department: "", site: "" };
  const { firstname, lastname } = person;
  // The alias is made again because accountOf would turn two missing names into a bare comma; here
  // one name stands alone and none gives "". The hyphen in the id keeps it apart from ids such as
  // "n1", which makeUsers gives with the prefix "n".
  return {
    ...accountOf({ ...nobody, notes: ["created"], ...person }),
    alias: [lastname, firstname].filter(Boolean).join(", "),
    id: `n-${randomUUID()}`,
    tenantKey,
    username: "",
    emailExists: false,
    mobilePhoneNumberExists: false,
  };
}

/**
 * Being enabled is not enough: those who are still invited, or deleted, are kept out by their
 * state.
 */
export const maySignIn = ({ enabled, state }: DemoUser) => enabled && state === "CONFIRMED";

function accountOf({ firstname, lastname, language, looks, notes, site }: Person) {
  // The notes decide: "invited" gives the state INVITED with the invitation sent, "created" gives
  // INVITED with none sent, and neither gives CONFIRMED.
  return {
    password: DEMO_PASSWORD,
    wrongPasswords: 0,
    lockedUntil: 0,
    looks,
    firstname,
    lastname,
    alias: `${lastname}, ${firstname}`,
    language,
    timezone: TIMEZONES[site] ?? "Europe/Stockholm",
    state: notes.includes("invited") || notes.includes("created") ? "INVITED" : "CONFIRMED",
    invitationSent: !notes.includes("created"),
    enabled: !notes.includes("deactivated"),
    lockedSelf: false,
    admin: notes.includes("admin"),
    superior: notes.includes("superior"),
    blockedByMe: false,
    notSearchable: notes.includes("unlisted"),
    outboundAuthenticationEnabled: notes.includes("company account"),
    lastModified: "2026-01-05T08:00:00.000Z",
    presence: presenceOf(notes),
  } satisfies Partial<DemoUser>;
}

function presenceOf(notes: string[]): UserPresence {
  // Office hours are looked at first, so somebody with both notes gets the schedule and no pause.
  if (notes.includes("office hours")) return { schedule: OFFICE_HOURS };
  if (!notes.includes("paused")) return {};
  // Counted from the moment the account is made, so that the pause still lies ahead whenever the
  // demo is started.
  return { pause: { until: new Date(Date.now() + 3 * DAY).toISOString() }, detailsEnabled: true };
}

function profileOf({ properties }: Company, person: Person, number: number) {
  // The birthday, the home town and the weekly hours draw from this one object in turn. A draw
  // added in between would change those that follow it.
  const random = new Random(`${person.firstname} ${person.lastname} ${number}`);
  const valuesOf = (field: string, names: string[]) =>
    valueIds(properties.tenantConfigProfileFieldResponseList, field, names);
  // Date.UTC carries days beyond January over into the next months: day 32 is the first of
  // February. So one number covers the year, and UTC keeps the date from shifting in toISOString.
  const birthday = new Date(Date.UTC(random.between(1962, 2006), 0, random.between(1, 365)));
  // Numbers that are set aside for stories, so that nobody's phone rings.
  const mobilePhoneNumber =
    person.notes.find((note) => note.startsWith("+")) ??
    (number < 100 ? `+4917139200${String(number).padStart(2, "0")}` : undefined);
  // A mobile number from the notes wins. Otherwise only the first 99 people get one, person 7 with
  // the ending 07, and from 100 on it is undefined. Office phones do repeat: persons 5 and 1005
  // both end in 005.
  return {
    mobilePhoneNumber,
    mobilePhoneNumberExists: mobilePhoneNumber !== undefined,
    [`custom${FIELD.department}`]: valuesOf(FIELD.department, [person.department]),
    [`custom${FIELD.job}`]: person.job,
    [`custom${FIELD.site}`]: valuesOf(FIELD.site, [person.site]),
    [`custom${FIELD.birthday}`]: birthday.toISOString().slice(0, 10),
    [`custom${FIELD.officePhone}`]: `+49 40 66969${String(number % 1000).padStart(3, "0")}`,
    [`custom${FIELD.personnelNumber}`]: String(10_000 + number),
    [`custom${FIELD.trainingPassport}`]: `T${3000 + number}`,
    [`custom${FIELD.duties}`]: valuesOf(FIELD.duties, [
      ...person.notes,
      ...(person.notes.includes("superior") ? ["Line manager"] : []),
    ]),
    [`custom${FIELD.courseUntil}`]: person.notes.includes("First aider") ? "2027-09-30" : undefined,
    [`custom${FIELD.homeTown}`]: homeTownOf(person, random),
    [`custom${FIELD.weeklyHours}`]: random.chance(0.8) ? "38.5" : "20",
  };
}

/** Some say where they start in the morning, so that others can come along. */
function homeTownOf({ site }: Person, random: Random): string | undefined {
  // The list of towns has Lisbon under its own name, unlike the sites.
  const work = towns.find(({ name }) => name === (site === "Lisbon" ? "Lisboa" : site));
  if (!work || random.chance(0.5)) return undefined;
  // Degrees of longitude count half, as they are much shorter than those of latitude this far
  // north. The limit of 0.7 is thus about 78 kilometres to the north or south.
  const near = towns.filter(
    ({ latitude, longitude }) =>
      Math.hypot(latitude - work.latitude, (longitude - work.longitude) / 2) < 0.7,
  );
  // There is something to choose from in any case, as the town of work is at distance 0 from
  // itself.
  const { name, latitude, longitude, countryCode } = near[random.between(0, near.length - 1)]!;
  return JSON.stringify({
    googlePlaceId: name,
    displayName: name,
    latitude,
    longitude,
    locality: name,
    countryCode,
  });
}

/** What stands before the "@": the first name, or more of it where somebody has that already. */
function freeName({ firstname, lastname }: Person, taken: Set<string>): string {
  const full = `${plain(firstname)}.${plain(lastname)}`;
  let name = plain(firstname);
  // Three people called Eva Holm become "eva", "eva.holm" and "eva.holm2".
  for (let count = 1; taken.has(name); count++) name = count === 1 ? full : `${full}${count}`;
  taken.add(name);
  return name;
}

function plain(name: string): string {
  // NFD splits "é" into "e" and an accent, which the last step drops. The letters replaced by hand
  // do not split and would vanish with it: "Süß" becomes "suss". Small letters come first, because
  // both patterns know no others.
  const letters = name.toLowerCase().normalize("NFD");
  return letters
    .replace(/[łøıß]/g, (letter) => ({ ł: "l", ø: "o", ı: "i" })[letter] ?? "ss")
    .replace(/[^a-z-]/g, "");
}
