/*
 * Applies one spreadsheet row to the people of a company and writes the outcome into the row's
 * record. The cells are first gathered into what the row wants, then matched to a person and
 * checked, and only then applied, so a refused row changes nobody. The result names the counter
 * that the caller has to raise, or is undefined if the row was skipped or changed nothing. The
 * caller's list of colleagues is kept in step with creations and deletions, so that later rows
 * with the same list see them.
 */
import { isUiLanguage } from "../../app/base/language/languages";
import type {
  ImportFieldDefinition,
  ImportRecord,
  UserImport,
} from "../../app/common/users/user-import";
import type { World } from "../world";
import { change } from "./people";
import { removeUser } from "./remove-user";
import { type DemoUser, makeNewcomer } from "./users";

/** Which of the import's counts a row adds to. */
type Count = Exclude<Extract<keyof UserImport, `count${string}`>, "countTotal">;

interface Row {
  tenantKey: string;
  record: ImportRecord;
  definitions: ImportFieldDefinition[];
  /**
   * Whether newcomers get their code at once; people who exist already are not invited by it.
   */
  invites: boolean;
}

/** What a row says of a person. An empty cell says nothing. */
interface Wanted {
  id?: string;
  /**
   * In capitals, or empty if the row names none, which means create or update.
   */
  action: string;
  /** By which the company tells its people apart. */
  refId?: { field: `custom${string}`; value: string };
  changes: Partial<DemoUser>;
}

/** Does what one row says, and notes in it what came of it. */
export function importRow(world: World, colleagues: DemoUser[], row: Row): Count | undefined {
  const { record, invites } = row;
  const done = (state: string, count?: Count) => {
    record.state = state;
    return count;
  };
  // A refused row still counts, as an error. The field names are given only where a single cell is
  // to blame.
  const fail = (value: string, fieldNames?: Record<string, string>) => {
    record.errors = [{ value, ...(fieldNames && { fieldNames }) }];
    return done("ERROR", "countError");
  };

  const wanted = readRow(row);
  const { action, changes } = wanted;
  if (action === "SKIP") return done("SKIPPED");
  const user = findPerson(colleagues, wanted);
  if (action === "DELETE") {
    // Deleting somebody who is not there counts as nothing to do, not as an error.
    if (!user) return done("UNCHANGED");
    removeUser(world, user);
    // `removeUser` only marks the person as deleted. Left in this list, they could still be
    // matched by a later row, or keep their email from being used again.
    colleagues.splice(colleagues.indexOf(user), 1);
    return done("DELETED", "countDeleted");
  }
  if (action === "CREATE" && user) return fail("This user exists already");
  // With an empty action the row creates or updates, depending on whether somebody was found.
  // Words such as ACTIVATE or INVITE need an existing person.
  if (!user && !["", "CREATE"].includes(action)) return fail("There is no such user");

  const { email, language } = changes;
  if (language && !isUiLanguage(language)) {
    return fail(`Unknown language: ${language}`, { en: "Language", de: "Sprache" });
  }
  if (email && !/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email)) {
    return fail("This is no email address", { en: "Login email", de: "E-Mail-Adresse" });
  }
  // Reached when the row finds a person by id or reference but gives them the email of a
  // colleague. Repeating one's own email is allowed.
  if (email && email !== user?.email && colleagues.some((other) => other.email === email)) {
    return fail("Another user signs in with it", { en: "Login email", de: "E-Mail-Adresse" });
  }

  if (!user) {
    const created = makeNewcomer(row.tenantKey, { language: "en", ...changes } as never);
    // Assigned again so that the row's values stand, whatever `makeNewcomer` makes of them.
    Object.assign(created, changes);
    world.users.push(created);
    colleagues.push(created);
    // `inviteAll` later finds the people this import created by the code kept here.
    record.code = world.registrations.codeOf(created);
    // English is only a default above, so the registration notes that the row named no language.
    world.registrations.of(created).lacksLanguage = !language;
    if (!invites) return done("CREATED", "countCreated");
    invite(world, created);
    return done("INVITED", "countInvited");
  }
  if (action === "INVITE") {
    if (user.state !== "INVITED") return fail("This user has registered already");
    invite(world, user);
    return done("INVITED", "countInvited");
  }
  // Only ACTIVATE and DEACTIVATE can flip this. With an empty action a disabled person stays
  // disabled, and the row goes on to the comparison below.
  const isEnabled = action !== "DEACTIVATE" && (action === "ACTIVATE" || user.enabled);
  if (isEnabled !== user.enabled) {
    // The row's other values are applied in the same step, but it counts only as activated or
    // deactivated, not also as updated.
    change(user, { ...changes, enabled: isEnabled, lockedSelf: false });
    return isEnabled
      ? done("ACTIVATED", "countActivated")
      : done("DEACTIVATED", "countDeactivated");
  }
  // A row that repeats what is stored must not renew the person's `lastModified`.
  const isNew = Object.entries(changes).some(
    ([name, value]) => user[name as keyof DemoUser] !== value,
  );
  if (!isNew) return done("UNCHANGED");
  change(user, changes);
  return done("UPDATED", "countUpdated");
}

export function invite(world: World, user: DemoUser): void {
  change(user, { invitationSent: true });
  const { email, mobilePhoneNumber } = user;
  // The email goes before the phone number; with neither, the code is passed on without a
  // recipient.
  const sentTo = email
    ? { username: email }
    : mobilePhoneNumber
      ? { mobilePhoneNumber }
      : undefined;
  world.registrations.sendCode(user, sentTo, world.registrations.codeOf(user));
}

/**
 * Tries the id, the reference, the email and the phone number in this order. A key that finds
 * nobody gives way to the next: an unknown id with a known email still finds the person by the
 * email.
 */
function findPerson(colleagues: DemoUser[], { id, refId, changes }: Wanted) {
  const { email, mobilePhoneNumber } = changes;
  return (
    (id && colleagues.find((user) => user.id === id)) ||
    (refId && colleagues.find((user) => user[refId.field] === refId.value)) ||
    (email && colleagues.find((user) => user.email === email)) ||
    (mobilePhoneNumber &&
      colleagues.find((user) => user.mobilePhoneNumber === mobilePhoneNumber)) ||
    undefined
  );
}

function readRow({ record, definitions }: Row): Wanted {
  const wanted: Wanted = { action: "", changes: {} };
  const { changes } = wanted;
  for (const { fieldId, value } of record.data) {
    // Cells carry the column's id as text, hence the conversion. A cell whose column is not
    // defined has no effect.
    const definition = definitions.find((one) => String(one.fieldId) === fieldId);
    if (definition?.type === "ID") wanted.id = value;
    if (definition?.type === "ACTION") wanted.action = value.toUpperCase();
    if (definition?.type === "LANGUAGE") changes.language = value.toLowerCase();
    if (definition?.type === "FIRSTNAME") changes.firstname = value;
    if (definition?.type === "LASTNAME") changes.lastname = value;
    if (definition?.type === "LOGIN_EMAIL_ADDRESS") {
      const email = value.toLowerCase();
      Object.assign(changes, { email, username: email, emailExists: true });
    }
    if (definition?.type === "LOGIN_MOBILE_PHONE_NUMBER") {
      // Keeps digits and plus signs only, so "+49 (40) 123" becomes "+4940123" and differently
      // spaced numbers compare as equal.
      const mobilePhoneNumber = value.replace(/[^+\d]/g, "");
      Object.assign(changes, { mobilePhoneNumber, mobilePhoneNumberExists: true });
    }
    if (definition?.type === "CUSTOM_FIELD") {
      const field = `custom${definition.customFieldId}` as const;
      const stored = storedValue(value, definition);
      // Texts that are not to be imported take nothing away.
      if (stored) changes[field] = stored;
      if (definition.refId) wanted.refId = { field, value };
    }
  }
  const { firstname, lastname } = changes;
  // Gives "Doe, Jane", or just "Doe" without a first name. Without a last name the alias is not
  // among the changes, so an existing one stays.
  if (lastname) changes.alias = [lastname, firstname].filter(Boolean).join(", ");
  return wanted;
}

/** Of a field with a choice of values, the ids that its texts mean. */
function storedValue(cell: string, { multiAttributeMappings }: ImportFieldDefinition): string {
  if (!multiAttributeMappings) return cell;
  // With Red mapped to id 7 and Blue to 9, "Red; Blue; Pink" becomes "7,9", since texts without a
  // mapping drop out. If none is mapped the result is empty, and `readRow` leaves the field alone.
  const texts = cell.split(";").map((text) => text.trim());
  const ids = texts.map((text) => multiAttributeMappings.find((one) => one.original === text)?.id);
  return ids.filter(Boolean).join(",");
}
