/*
 * Keeps the spreadsheet imports of each tenant in memory and serves the calls to draft, change,
 * run, cancel and delete them, along with a search that exports people in the same form of columns
 * and records. A draft goes into a run on a timer, which hands its records to `importRow` in
 * batches until all are done or the import is cancelled. The run and the calls share one object
 * per import, so progress shows in its counts and a cancellation reaches the timer through its
 * state.
 */
import type { FastifyRequest } from "fastify";
import { randomUUID } from "node:crypto";
import type { CustomFieldConfig } from "../../app/base/tenant/tenant-properties";
import type {
  ImportAction,
  ImportFieldDefinition,
  UserExportData,
  UserImport,
} from "../../app/common/users/user-import";
import { ofWorld } from "../of-world";
import { adminsOnly } from "../rights";
import type { Service } from "../server";
import type { World } from "../world";
import { importRow, invite } from "./import-row";
import { type Criteria, findUsers } from "./people";
import type { DemoUser } from "./users";

interface OwnImport extends UserImport {
  tenantKey: string;
}
interface OfImport {
  Params: { id: string };
}
type Request = Pick<UserImport, "filename" | "definitions" | "records">;

const importsOf = ofWorld(() => new Map<string, OwnImport>());

/** A run takes some seconds, however many rows there are, so that one can watch it and cancel it. */
const STEPS = 25;
const STEP_TIME = 250;

/** The calls that bring people in by a spreadsheet, and take them out. */
export const imports: Service = (app, world) => {
  const all = importsOf(world);
  // An import of another tenant is treated as if it did not exist, so callers need only handle
  // undefined.
  const find = ({ user, params }: FastifyRequest) => {
    const found = all.get((params as { id: string }).id);
    return found?.tenantKey === user!.tenantKey ? found : undefined;
  };
  const forAdmins = { preHandler: adminsOnly };

  app.get("/import", forAdmins, async ({ user }) =>
    [...all.values()]
      .filter(({ tenantKey }) => tenantKey === user!.tenantKey)
      .map(({ definitions, records, tenantKey, ...summary }) => {
        // These are taken apart only to keep them out of the summary; `void` marks them as used.
        // The rows and columns come with the call for a single import.
        void [definitions, records, tenantKey];
        return summary;
      }),
  );
  app.get<OfImport>(
    "/import/:id",
    forAdmins,
    async (request, reply) => find(request) ?? reply.code(404).send(),
  );
  app.post<{ Body: Request }>("/import", forAdmins, async ({ user, body }) => {
    const id = randomUUID();
    // `draftOf` picks three parts of the body, and the id and tenant are set after it, so the body
    // cannot decide either.
    const draft = { ...draftOf(body), id, tenantKey: user!.tenantKey };
    all.set(id, draft);
    return draft;
  });
  app.put<OfImport & { Body: Request }>("/import/:id", forAdmins, async (request, reply) => {
    const found = find(request);
    if (!found) return reply.code(404).send();
    // Rows may be replaced only before a run, because a run holds on to the records and counts it
    // started with.
    if (found.state !== "DRAFT") return reply.code(409).send();
    // Changes the stored object in place, which keeps its id and tenant, and sets all counts back
    // to zero.
    return Object.assign(found, draftOf(request.body));
  });
  app.delete<OfImport>("/import/:id", forAdmins, async (request) => {
    if (find(request)) all.delete(request.params.id);
    return {};
  });

  app.put<OfImport & { Body: { action: ImportAction } }>(
    "/import/:id/process",
    forAdmins,
    async (request, reply) => {
      const found = find(request);
      if (!found) return reply.code(404).send();
      const { action } = request.body;
      if (action === "CANCEL") {
        // The prefix covers both running states, as finished ones begin with DONE. The timer
        // notices the new state at its next step; rows already handled stay as they are.
        if (!found.state.startsWith("RUN")) return reply.code(409).send();
        change(found, { state: "CANCEL" });
      } else if (action === "INVITE") inviteAll(world, found);
      else if (found.state === "DRAFT") run(world, found, action === "RUN_AND_INVITE");
      else return reply.code(409).send();
      return {};
    },
  );

  app.get<{ Querystring: Criteria }>("/search/import", forAdmins, async ({ user, query }) => {
    // `findUsers` only filters the list it gets, so what comes out are still the demo's own users,
    // despite its wider type.
    const found = findUsers(world.usersOf(user!.tenantKey), query) as DemoUser[];
    return exportOf(world, found, world.profileFields(user!));
  });
};

function draftOf({ filename, definitions, records }: Request): Omit<UserImport, "id"> {
  return {
    filename,
    definitions,
    records,
    state: "DRAFT",
    lastModified: new Date().toISOString(),
    countTotal: records.length,
    countCreated: 0,
    countInvited: 0,
    countUpdated: 0,
    countActivated: 0,
    countDeactivated: 0,
    countDeleted: 0,
    countError: 0,
  };
}

/**
 * Merges into the shared object instead of replacing it, or the running timer would go on reading
 * the old state.
 */
function change(found: OwnImport, changes: Partial<UserImport>): void {
  Object.assign(found, changes, { lastModified: new Date().toISOString() });
}

function run(world: World, found: OwnImport, invites: boolean): void {
  change(found, { state: invites ? "RUN_INVITATION" : "RUN_WITHOUT_INVITATION" });
  const { records, definitions, tenantKey } = found;
  // With 60 records this is 3 a step, so 20 steps and 5 seconds; with 10 records it is 1 a step
  // and the run ends sooner. With no records it is 0, and the first step finishes the run.
  const size = Math.ceil(records.length / STEPS);
  let next = 0;
  const timer = setInterval(() => {
    // The state is the only signal to stop, so it is checked before each batch.
    if (!found.state.startsWith("RUN")) return clearInterval(timer);
    // Fetched anew for each batch, so that changes made by other calls in the meantime are taken
    // into account.
    const colleagues = world.usersOf(tenantKey);
    for (const record of records.slice(next, next + size)) {
      const row = { tenantKey, record, definitions, invites };
      const count = importRow(world, colleagues, row);
      if (count) found[count]++;
    }
    next += size;
    if (next < records.length) return;
    clearInterval(timer);
    change(found, { state: invites ? "DONE_RUN_WITH_INVITATION" : "DONE_RUN_WITHOUT_INVITATION" });
  }, STEP_TIME);
  // A run that is still going does not keep the process alive.
  timer.unref();
}

/**
 * Invites those whom a run created without inviting them. They are recognised by the code in their
 * record, which must still be their latest one; whoever has registered, was deleted or has an
 * invitation already is passed over.
 */
function inviteAll(world: World, found: OwnImport): void {
  const codes = new Set(found.records.map(({ code }) => code));
  for (const user of world.users) {
    const isCreated = user.state === "INVITED" && !user.invitationSent;
    if (isCreated && codes.has(world.registrations.of(user).codes.at(-1))) invite(world, user);
  }
  change(found, { state: "DONE_RUN_WITH_INVITATION" });
}

/** In the order of the columns, before the profile fields. */
const EXPORTED: Omit<ImportFieldDefinition, "fieldId" | "fieldName">[] = [
  { type: "ID" },
  { type: "LANGUAGE" },
  { type: "FIRSTNAME" },
  { type: "LASTNAME" },
  { type: "LOGIN_EMAIL_ADDRESS" },
  { type: "LOGIN_MOBILE_PHONE_NUMBER" },
];

function exportOf(world: World, users: DemoUser[], fields: CustomFieldConfig[]): UserExportData {
  // Only enabled profile fields are exported, by their position. `toSorted` makes a new array.
  const custom = fields
    .filter(({ enabled }) => enabled)
    .toSorted((one, other) => one.position - other.position)
    .map(({ customFieldId }) => ({ type: "CUSTOM_FIELD" as const, customFieldId }));
  // A column's id is its index: the fixed columns take 0 to 5, and the profile fields follow from
  // 6.
  const definitions = [...EXPORTED, ...custom].map((definition, fieldId) => ({
    ...definition,
    fieldId,
  }));
  const valueOf = (user: DemoUser, { type, customFieldId }: (typeof EXPORTED)[number]) =>
    ({
      ID: user.id,
      LANGUAGE: user.language,
      FIRSTNAME: user.firstname,
      LASTNAME: user.lastname,
      LOGIN_EMAIL_ADDRESS: user.email,
      LOGIN_MOBILE_PHONE_NUMBER: user.mobilePhoneNumber,
      CUSTOM_FIELD: user[`custom${customFieldId}`],
    })[type as string];
  return {
    definitions,
    records: users.map((user) => ({
      data: definitions.flatMap((definition) => {
        // An empty value gets no cell at all. The column's id is written as text, the form in
        // which `readRow` compares it.
        const value = valueOf(user, definition);
        return value ? [{ fieldId: String(definition.fieldId), value }] : [];
      }),
      userState: user.state,
      userEnabled: user.enabled,
      userInvitationSent: user.invitationSent,
      userInvitationCode:
        user.state === "INVITED" ? (world.registrations.of(user).codes.at(-1) ?? "") : "",
      userRole: user.admin ? "ADMIN" : user.superior ? "SUPERIOR" : "USER",
    })),
  };
}
