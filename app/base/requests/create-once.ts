import { layOver } from "@/base/records/lay-over";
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

/** Of a record that people write in an editor, and may correct before they send it again. */
interface Correction<R, A> {
  /** One that is open, or a name for it. All that it sends until it gets an answer is one record. */
  editor: object | string;
  /** Saves the record that has arrived, with what was corrected since. */
  save(record: R): Promise<A>;
}

/** What an editor has sent and has no answer to. */
interface Sent {
  place: string;
  key: string;
  wanted: object;
  find(): Promise<object | undefined>;
}
const sentFrom = new Map<object | string, Sent>();

/**
 * Creates a record of which the back end would make two if it were asked twice. When an answer gets lost,
 * nobody knows whether the record has arrived: whoever sends the same again is answered the one that has.
 */
export function createOnce<R extends object, A = R>(
  creation: Creation<R, A>,
  correction?: Correction<R, A>,
): Promise<R | A> {
  if (correction) return createOrCorrect(creation, correction);
  const key = keyOf(creation);
  const present = underway.get(key) as Promise<R | A> | undefined;
  if (present) return present;
  const answer = create(creation, key).finally(() => underway.delete(key));
  underway.set(key, answer);
  return answer;
}

/** For a list of which the back end answers all, without saying which record is the new one. */
export function createInList<R extends object>(
  creation: Creation<R, readonly R[]>,
  correction?: Correction<R, R | undefined>,
): Promise<R | undefined> {
  const { known, wanted, id, create } = creation;
  const knownIds = new Set(known.map((record) => record[id]));
  const isNew = (record: R) => !knownIds.has(record[id]) && says(record, wanted);
  return createOnce<R, R | undefined>(
    { ...creation, create: async () => (await create()).find(isNew) },
    correction,
  );
}

async function createOrCorrect<R extends object, A>(
  creation: Creation<R, A>,
  { editor, save }: Correction<R, A>,
): Promise<R | A> {
  const { place, wanted, id, load } = creation;
  const key = keyOf(creation);
  const sent = sentFrom.get(editor);
  const isCorrected = sent?.place === place && sent.key !== key;
  const arrived = isCorrected ? ((await sent.find()) as R | undefined) : undefined;
  if (sent && arrived) {
    // Until that has an answer, nobody knows what the record says, nor in which list it stands.
    const find = async () =>
      (await load()).find((record) => record[id] === arrived[id]) ?? (await sent.find());
    sentFrom.set(editor, { place, key: "", wanted: {}, find });
  } else {
    sentFrom.set(editor, {
      place,
      key,
      wanted,
      find: () => findArrived(creation, attempts()[key]),
    });
  }
  const answer = await (sent && arrived
    ? save(layOver(arrived, sent.wanted, wanted))
    : createOnce(creation));
  noteTaken(arrived?.[id]);
  sentFrom.delete(editor);
  return answer;
}

async function create<R extends object, A>(creation: Creation<R, A>, key: string): Promise<R | A> {
  const arrived = await findArrived(creation, attempts()[key]);
  if (!attempts()[key]) attempts()[key] = { at: Date.now(), knownIds: knownIdsOf(creation) };
  try {
    const answer = arrived ?? (await creation.create());
    delete attempts()[key];
    noteTaken((answer as Partial<R> | undefined)?.[creation.id]);
    return answer;
  } catch (error) {
    if (isRefusal(error)) delete attempts()[key];
    throw error;
  }
}

async function findArrived<R extends object>(
  { wanted, id, load }: Creation<R, unknown>,
  attempt?: Attempt,
): Promise<R | undefined> {
  if (!attempt) return undefined;
  const { at, knownIds } = attempt;
  const isOlder = ({ createdAt, uploadAt, creationDate }: Dated) =>
    (creationDate ?? Date.parse(createdAt ?? uploadAt ?? "")) < at - CLOCKS_DIFFER;
  return (await load()).find(
    (record) => says(record, wanted) && !knownIds.includes(record[id]) && !isOlder(record),
  );
}

function knownIdsOf<R extends object>({ known, wanted, id }: Creation<R, unknown>): unknown[] {
  return known.filter((record) => says(record, wanted)).map((record) => record[id]);
}

/** Another wish that says less would take it for its own. */
function noteTaken(id: unknown): void {
  if (id) for (const { knownIds } of Object.values(attempts())) knownIds.push(id);
}

const keyOf = ({ place, wanted }: { place: string; wanted: object }) =>
  JSON.stringify([place, wanted], (field, value) => (MARK.test(field) ? undefined : value));

function attempts(): Record<string, Attempt> {
  unanswered.value ??= {};
  const all = unanswered.value;
  for (const [key, { at }] of Object.entries(all)) if (Date.now() - at > DAY) delete all[key];
  return all;
}
