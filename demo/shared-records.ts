/*
 * Keeps records with entries for several companies in memory and decides who may read, write and
 * manage them. SharedRecords finds a record by id and company and replaces it whole on a change,
 * while recordFor adds the asking user's favorite mark to a copy. On top of it, serve registers
 * the calls and runs the checks as hooks: first whether the record is there, then whether the user
 * has the right. The methods update, putEntry and deleteEntry rely on that order, because they
 * take the record for granted.
 */
import type { FastifyInstance, FastifyReply, FastifyRequest } from "fastify";
import type { SharedThing, ThingType } from "../app/common/access/shared-settings";
import type { Restriction } from "../app/common/users/restriction";
import { setIn } from "./lists";
import { adminsOnly, signedIn } from "./rights";
import { reaches } from "./user/people";
import type { DemoUser } from "./user/users";
import type { World } from "./world";

interface Entry {
  entryId: string;
}

interface SharedRecord<E extends Entry> extends SharedThing {
  authorRestriction: Restriction;
  ownerRestriction: Restriction;
  types: ThingType[];
  id: string;
  entries: E[];
  favorite?: boolean;
}

/**
 * A change replaces record and leaves this wrapper in place, so the company and the marks outlive
 * an update.
 */
export interface Kept<R> {
  tenantKey: string;
  record: R;
  /** The ids of those who have marked it. */
  favoriteOf: Set<string>;
}

/** How tokens name the rights to a record. */
interface Codes {
  reader: string;
  author: string;
  owner: string;
}

/** The calendars or the maps of all companies, and who may do what in them. */
export class SharedRecords<E extends Entry, R extends SharedRecord<E>> {
  private kept: Kept<R>[];
  /**
   * Shared by the prefixes r, e and t. On a fresh counter, creating a record with one new type
   * gives t1001 to the type and then r1002 to the record.
   */
  private count = 1000;

  constructor(
    protected readonly world: World,
    first: R[],
    private readonly codes: Codes,
  ) {
    this.kept = first.map((record) => ({ tenantKey: "corvane", record, favoriteOf: new Set() }));
    // Hands over a function and not a list, so that the rights follow the records as they stand at
    // the time of the call.
    world.grants.push((user) => this.rightsOf(user));
  }

  of(user: DemoUser): R[] {
    return this.readableBy(user).map((kept) => this.recordFor(user, kept));
  }

  publicOf(company: string): R[] {
    return this.kept
      .filter(({ tenantKey, record }) => tenantKey === company && record.activeInPublicArea)
      .map(({ record }) => record);
  }

  /**
   * Skips the restrictions and activeInInternalArea, so an admin also gets records that readableBy
   * leaves out.
   */
  all(admin: DemoUser): R[] {
    return this.kept
      .filter(({ tenantKey }) => tenantKey === admin.tenantKey)
      .map((kept) => this.recordFor(admin, kept));
  }

  has(id: string, user: DemoUser, entryId: string | undefined): boolean {
    const record = this.find(id, user)?.record;
    return Boolean(record && (!entryId || record.entries.some((one) => one.entryId === entryId)));
  }

  /**
   * Being an admin is not enough for a record of another company, since find returns undefined for
   * it.
   */
  mayManage(id: string, user: DemoUser): boolean {
    const record = this.find(id, user)?.record;
    return Boolean(record && (user.admin || reaches(this.world, record.ownerRestriction, user)));
  }

  mayWrite(id: string, user: DemoUser): boolean {
    const record = this.find(id, user)?.record;
    const isAuthor = record && reaches(this.world, record.authorRestriction, user);
    return isAuthor || this.mayManage(id, user);
  }

  create(record: R, { tenantKey }: DemoUser): R {
    // The later keys win: an id or entries that came with the request are replaced.
    const created = { ...this.withTypeIds(record), id: this.newId("r"), entries: [] };
    this.kept.push({ tenantKey, record: created, favoriteOf: new Set() });
    return created;
  }

  /** The entries stay: the app may know them as they were an hour ago. */
  update(id: string, changed: R, user: DemoUser): R {
    const kept = this.find(id, user)!;
    // Here id and entries stand after the spread, so the body can neither rename the record nor
    // touch its entries.
    kept.record = { ...this.withTypeIds(changed), id, entries: kept.record.entries };
    return this.recordFor(user, kept);
  }

  /**
   * Takes the id alone, so the owners' hooks in serve must have checked company and rights before.
   */
  delete(id: string): object {
    this.kept = this.kept.filter(({ record }) => record.id !== id);
    return {};
  }

  mark(id: string, user: DemoUser, favorite: boolean): R | undefined {
    const kept = this.find(id, user);
    if (!kept) return undefined;
    setIn(kept.favoriteOf, user.id, favorite);
    return this.recordFor(user, kept);
  }

  /** Takes a new entry, or one that has changed. */
  putEntry(id: string, entry: E, user: DemoUser): R {
    // A known entryId swaps the entry in its place; an unknown or absent one appends. A new id is
    // drawn only if entryId is undefined.
    const { entryId = this.newId("e") } = entry;
    return this.changeEntries(id, user, (entries) =>
      entries.some((other) => other.entryId === entryId)
        ? entries.map((other) => (other.entryId === entryId ? entry : other))
        : [...entries, { ...entry, entryId }],
    );
  }

  deleteEntry(id: string, entryId: string, user: DemoUser): R {
    return this.changeEntries(id, user, (entries) =>
      entries.filter((entry) => entry.entryId !== entryId),
    );
  }

  protected recordFor(user: DemoUser, { record, favoriteOf }: Kept<R>): R {
    return { ...record, favorite: favoriteOf.has(user.id) };
  }

  private readableBy(user: DemoUser): Kept<R>[] {
    return this.kept
      .filter(({ tenantKey }) => tenantKey === user.tenantKey)
      .filter(({ record }) => record.activeInInternalArea && this.mayRead(record, user));
  }

  private rightsOf(user: DemoUser): string[] {
    const { reader, author, owner } = this.codes;
    // Gives one string for reading, and one more for the author and the owner right where they
    // apply. Someone in both restrictions of r1001 gets three strings that end in #r1001.
    return this.readableBy(user).flatMap(({ record }) => [
      `${reader}#${record.id}`,
      ...(reaches(this.world, record.authorRestriction, user) ? [`${author}#${record.id}`] : []),
      ...(reaches(this.world, record.ownerRestriction, user) ? [`${owner}#${record.id}`] : []),
    ]);
  }

  private changeEntries(id: string, user: DemoUser, change: (entries: E[]) => E[]): R {
    const kept = this.find(id, user)!;
    // Builds a new object with a new array, because answers given out earlier share the old
    // entries array.
    kept.record = { ...kept.record, entries: change(kept.record.entries) };
    return this.recordFor(user, kept);
  }

  private find(id: string, { tenantKey }: DemoUser): Kept<R> | undefined {
    return this.kept.find((kept) => kept.record.id === id && kept.tenantKey === tenantKey);
  }

  private mayRead(record: R, user: DemoUser): boolean {
    const { readerRestriction, authorRestriction, ownerRestriction } = record;
    return [readerRestriction, authorRestriction, ownerRestriction].some((restriction) =>
      reaches(this.world, restriction, user),
    );
  }

  /**
   * Drops tempId and keeps a typeId that is already there, so types hold their ids through an
   * update.
   */
  private withTypeIds(record: R): R {
    const types = record.types.map(({ tempId: _tempId, ...type }) => ({
      ...type,
      typeId: type.typeId ?? this.newId("t"),
    }));
    return { ...record, types };
  }

  private newId = (prefix: string) => `${prefix}${++this.count}`;
}

type InRecord = { Params: { id: string } };
type InEntry = { Params: { id: string; entryId: string } };

/** Answers the calls of the content service for such records, below one address. */
export function serve<E extends Entry, R extends SharedRecord<E>>(
  app: FastifyInstance,
  root: string,
  records: SharedRecords<E, R>,
): void {
  // Registered outside the inner scope, so the signedIn hook there does not reach it.
  app.get(`${root}/public`, async ({ tenantKey }) => records.publicOf(tenantKey));

  void app.register(async (members) => {
    members.addHook("preHandler", signedIn);
    members.get(root, async ({ user }) => records.of(user!));
    // Fastify runs a route's own preHandler after the hooks of its scope, so signedIn comes first.
    members.get(`${root}/admin`, { preHandler: adminsOnly }, async ({ user }) =>
      records.all(user!),
    );
    members.post<{ Body: R }>(root, async ({ user, body }) => records.create(body as R, user!));
    members.put<InRecord & { Body: { favorite: boolean } }>(
      `${root}/:id/favorite`,
      async ({ user, params, body }, reply) =>
        records.mark(params.id, user!, body.favorite) ?? reply.code(404).send(),
    );

    // Shared by both groups below. Routes without :entryId leave params.entryId undefined, and
    // then the record alone is checked. This hook must be added before the one for the rights,
    // else a missing record would answer 403 and not 404.
    const there = async ({ user, params }: FastifyRequest<InEntry>, reply: FastifyReply) => {
      if (!records.has(params.id, user!, params.entryId)) return reply.code(404).send();
    };
    // A scope of its own keeps the 403 check for owners away from the entry calls, where being an
    // author is enough.
    members.register(async (owners) => {
      owners.addHook("preHandler", there);
      owners.addHook<InRecord>("preHandler", async ({ user, params }, reply) => {
        if (!records.mayManage(params.id, user!)) return reply.code(403).send();
      });
      owners.put<InRecord & { Body: R }>(`${root}/:id`, async ({ user, params, body }) =>
        records.update(params.id, body as R, user!),
      );
      owners.delete<InRecord>(`${root}/:id`, async ({ params }) => records.delete(params.id));
    });

    members.register(async (authors) => {
      authors.addHook("preHandler", there);
      authors.addHook<InRecord>("preHandler", async ({ user, params }, reply) => {
        if (!records.mayWrite(params.id, user!)) return reply.code(403).send();
      });
      authors.post<InRecord & { Body: E }>(`${root}/:id/entry`, async ({ user, params, body }) =>
        records.putEntry(params.id, body as E, user!),
      );
      authors.put<InEntry & { Body: E }>(
        `${root}/:id/entry/:entryId`,
        async ({ user, params, body }) =>
          records.putEntry(params.id, { ...(body as E), entryId: params.entryId }, user!),
      );
      authors.delete<InEntry>(`${root}/:id/entry/:entryId`, async ({ user, params }) =>
        records.deleteEntry(params.id, params.entryId, user!),
      );
    });
  });
}
