import { MARK, says } from "@/base/records/says";
import { storedEntry } from "@/base/storage/stored-entry";
import { isRefusal } from "./http-client";

const HOUR = 3_600_000;
/** Whoever tries again does so within that time. Later, the same words are another wish. */
const DAY = 24 * HOUR;
/** The clocks of people and of the back end hardly differ by more. */
const CLOCKS_DIFFER = HOUR;

interface Attempt {
  at: number;
  /** Those that said the same before. */
  knownIds: unknown[];
}

/** What was sent and has no answer yet, by what it says. A page that is closed meanwhile hears of none. */
const unanswered = storedEntry<Record<string, Attempt>>("unansweredCreations");

/** On its way from this window. Whoever presses twice means one record. */
const underway = new Map<string, Promise<unknown>>();

/** Messages say it in milliseconds, and files when they arrived. */
interface Dated {
  createdAt?: string;
  uploadAt?: string;
  creationDate?: number;
}

interface Creation<R, A> {
  /** Where the record is to stand. */
  place: string;
  /** What it is to say, its author included. */
  wanted: Partial<R>;
  /** The field with its id. */
  id: keyof R;
  /** Those that stand there already, as far as the app knows. */
  known: readonly R[];
  /** Asks for those that stand there now. */
  load(): Promise<readonly R[]>;
  create(): Promise<A>;
}

/**
 * Creates a record of which the back end would make two if it were asked twice. When an answer gets lost,
 * nobody knows whether the record has arrived: whoever sends the same again is answered the one that has.
 */
export function createOnce<R extends object, A = R>(creation: Creation<R, A>): Promise<R | A> {
  const key = JSON.stringify([creation.place, creation.wanted], (field, value) =>
    MARK.test(field) ? undefined : value,
  );
  const present = underway.get(key) as Promise<R | A> | undefined;
  if (present) return present;
  const answer = create(creation, key).finally(() => underway.delete(key));
  underway.set(key, answer);
  return answer;
}

/** For a list of which the back end answers all, without saying which record is the new one. */
export function createInList<R extends object>(
  creation: Creation<R, readonly R[]>,
): Promise<R | undefined> {
  const { known, wanted, id, create } = creation;
  const knownIds = new Set(known.map((record) => record[id]));
  const isNew = (record: R) => !knownIds.has(record[id]) && says(record, wanted);
  return createOnce<R, R | undefined>({
    ...creation,
    create: async () => (await create()).find(isNew),
  });
}

async function create<R extends object, A>(creation: Creation<R, A>, key: string): Promise<R | A> {
  const attempt = attempts()[key];
  const arrived = attempt && (await findArrived(creation, attempt));
  if (!attempt) attempts()[key] = { at: Date.now(), knownIds: knownIdsOf(creation) };
  try {
    const answer = arrived ?? (await creation.create());
    delete attempts()[key];
    // Another wish that says less would take it for its own.
    const newId = (answer as Partial<R> | undefined)?.[creation.id];
    if (newId) for (const { knownIds } of Object.values(attempts())) knownIds.push(newId);
    return answer;
  } catch (error) {
    if (isRefusal(error)) delete attempts()[key];
    throw error;
  }
}

async function findArrived<R extends object>(
  { wanted, id, load }: Creation<R, unknown>,
  { at, knownIds }: Attempt,
): Promise<R | undefined> {
  const isOlder = ({ createdAt, uploadAt, creationDate }: Dated) =>
    (creationDate ?? Date.parse(createdAt ?? uploadAt ?? "")) < at - CLOCKS_DIFFER;
  return (await load()).find(
    (record) => says(record, wanted) && !knownIds.includes(record[id]) && !isOlder(record),
  );
}

function knownIdsOf<R extends object>({ known, wanted, id }: Creation<R, unknown>): unknown[] {
  return known.filter((record) => says(record, wanted)).map((record) => record[id]);
}

function attempts(): Record<string, Attempt> {
  unanswered.value ??= {};
  const all = unanswered.value;
  for (const [key, { at }] of Object.entries(all)) if (Date.now() - at > DAY) delete all[key];
  return all;
}
