/*
 * Leads a person from a code to membership. Asking for a code starts a registration or goes on
 * with one, and entering the code returns the record with its id, which the calls for profile,
 * picture and password then use. Setting the password comes last: it makes the user CONFIRMED,
 * after which the calls for code, profile and password answer 409. The calls for inviting others
 * belong to the same service.
 */
import type { FastifyInstance } from "fastify";
import { languageOfLocale } from "../../app/base/language/languages";
import type {
  MultiFactorAuthEntry,
  NewRegistration,
  RegistrationRecord,
} from "../../app/common/registration/registration-data.service";
import { refusalOf } from "../authentication/passwords";
import { readPicture } from "../image/pictures/picture";
import type { Service } from "../server";
import { makeToken } from "../token";
import { change } from "../user/people";
import { makeNewcomer } from "../user/users";
import type { World } from "../world";
import { invitations } from "./invitations";
import type { Registration } from "./registrations";

export const registration: Service = (app, world) => {
  addCodeCalls(app, world);
  addProfileCalls(app, world);
  invitations(app, world);
};

function addCodeCalls(app: FastifyInstance, world: World): void {
  const { registrations } = world;

  app.post<{ Body: NewRegistration }>("/", async (request, reply) => {
    const { tenantKey, body } = request;
    // What is left after taking out these two is the login name: an address or a number.
    const { registrationId, language, ...name } = body;
    const begun = registrations.find(registrationId)?.user;
    const owner = world.owner(tenantKey, name);
    // A member's name is refused, and so is one that belongs to somebody other than the person who
    // has begun. An invited owner who is not confirmed may go on and keeps the same user.
    const isInUse = owner?.state === "CONFIRMED" || (begun && owner && owner !== begun);
    if (isInUse) return reply.code(409).send();
    registrations.sendCode(begun ?? owner ?? makeNewcomer(tenantKey, { language }), name);
    return {};
  });

  app.post<{ Body: { code: string; multiFactorAuth: [MultiFactorAuthEntry | null] } }>(
    "/confirmation/code",
    async (request, reply) => {
      const { multiFactorAuth } = request.body;
      const code = request.body.code.toUpperCase();
      const found = registrations.findByCode(code);
      // A missing registration gives undefined here, which differs from the tenant key too, so
      // unknown codes and those of other companies get the same 404.
      if (found?.user.tenantKey !== request.tenantKey) return reply.code(404).send();
      if (found.user.state === "CONFIRMED") return reply.code(409).send();
      if (!isSecondFactorRight(found, multiFactorAuth[0], world)) return reply.code(401).send();
      // Comes after the second factor, so that a 401 leaves the address unverified.
      registrations.verify(found, code);
      return recordOf(found);
    },
  );
}

/** The calls that follow a confirmed code. They are over when the person has a password. */
function addProfileCalls(app: FastifyInstance, world: World): void {
  interface OfRegistration {
    Params: { id: string };
  }

  app.put<OfRegistration & { Body: RegistrationRecord }>(
    "/confirmation/:id",
    async ({ params, body }, reply) => {
      const found = world.registrations.find(params.id);
      if (!found) return reply.code(404).send();
      if (found.user.state === "CONFIRMED") return reply.code(409).send();
      // Looked up before anything changes, so a refused save leaves the profile as it was.
      const customFieldId = takenField(found, body, world);
      if (customFieldId) return reply.code(409).send({ status: { details: { customFieldId } } });
      // The client sends the whole record back. These four stay out of the change, because `admit`
      // takes the login name from what was verified.
      const { id, username, emailExists, mobilePhoneNumberExists, ...profile } = body;
      void [id, username, emailExists, mobilePhoneNumberExists];
      change(found.user, profile);
      return {};
    },
  );

  app.post<OfRegistration>("/confirmation/:id/image", async (request, reply) => {
    const found = world.registrations.find(request.params.id);
    if (!found) return reply.code(404).send();
    const picture = await readPicture(request);
    if (!picture) return reply.code(400).send({ message: "Not a picture" });
    world.pictures.set(`user/${found.user.id}`, picture);
    return {};
  });

  app.post<OfRegistration & { Body: { password: string } }>(
    "/confirmation/:id/password",
    async ({ params, body, headers }, reply) => {
      const found = world.registrations.find(params.id);
      if (!found) return reply.code(404).send();
      if (found.user.state === "CONFIRMED") return reply.code(409).send();
      const refusal = refusalOf(body.password, world.company(found.user.tenantKey)!);
      if (refusal) return reply.code(400).send(refusal);
      // The first language counts: "de-CH,de;q=0.9" gives "de-CH". Without the header it is an
      // empty text.
      const [locale = ""] = headers["accept-language"]?.split(",") ?? [];
      if (found.lacksLanguage) found.user.language = languageOfLocale(locale);
      // Puts the person among the world's users before the token goes out, as later requests look
      // the user up by that token.
      admit(found, body.password, world);
      return reply.header("X-AUTH-TOKEN", makeToken(found.user, world)).send({});
    },
  );
}

function admit({ user, verified }: Registration, password: string, world: World): void {
  user.password = password;
  // Only verified names count. Somebody who has entered nothing but a code from a letter has none,
  // so `email` becomes undefined and both flags false.
  change(user, {
    ...verified,
    email: verified.username,
    emailExists: verified.username !== undefined,
    mobilePhoneNumberExists: verified.mobilePhoneNumber !== undefined,
    state: "CONFIRMED",
  });
  // Invited people are in the list already, whereas those who asked for a code themselves may not
  // be.
  if (!world.user(user.id)) world.users.push(user);
}

function recordOf({ id, user, verified }: Registration): RegistrationRecord {
  const { firstname, lastname, alias } = user;
  // Custom fields lie directly on the user, under names such as "custom6".
  const custom = Object.entries(user).filter(([name]) => name.startsWith("custom"));
  return {
    ...Object.fromEntries(custom),
    id,
    username: verified.username ?? verified.mobilePhoneNumber ?? "",
    emailExists: verified.username !== undefined,
    mobilePhoneNumberExists: verified.mobilePhoneNumber !== undefined,
    firstname,
    lastname,
    alias,
  };
}

/** Only of whom the company knows the value, it can ask for it. */
function isSecondFactorRight(
  { user }: Registration,
  given: MultiFactorAuthEntry | null,
  world: World,
): boolean {
  const field = world.profileFields(user).find(({ multiFactorAuth }) => multiFactorAuth);
  const known = field && user[`custom${field.customFieldId}`];
  // With "10007" known, " 10007 " passes, while null or another number fails. Where the company
  // has no such field or no value for this person, everybody passes.
  return !known || known === given?.value.trim();
}

/** The field whose value somebody else has, where every value is to be there once. */
function takenField(
  { user }: Registration,
  record: RegistrationRecord,
  world: World,
): string | undefined {
  const taken = world.profileFields(user).find(({ unique, customFieldId }) => {
    const value = record[`custom${customFieldId}`];
    // An empty value is never taken, so several people may leave the field blank.
    return unique && value && world.isTaken(customFieldId, value, user);
  });
  return taken?.customFieldId;
}
