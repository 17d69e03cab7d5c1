import { getTextWithoutHtmlTags } from "@/base/utils/plain-text";
import type { FormFieldConfig, FormInstance } from "@/common/forms/form";
import { answerOf, isThere } from "@/common/forms/questions/answer";

/** What one person writes at a time: an answer or, in one language, a text of a campaign's sender. */
interface Piece {
  /** All of it. The back end may leave out what is empty. */
  says: string;
  /** What was typed. Of a tick or a date, the last one counts, and no word is lost. */
  words: string;
}

export type Pieces = Pick<FormInstance, "title" | "description" | "items">;

/**
 * Finds what was written here and, since then, by somebody else. It stays as it stands here (`own`), unless
 * nothing is lost by showing his. Where each has words that the other lacks, somebody has to decide.
 */
export function compare(
  here: Pieces,
  there: Pieces,
  /** What the back end had before the last save from here, and what it was sent. */
  known: { before: Partial<Pieces>; after: Partial<Pieces> },
  disputedBefore: ReadonlySet<string>,
): { own: Set<string>; disputed: Set<string> } {
  const [own, disputed] = [new Set<string>(), new Set<string>()];
  const [all, theirs, sent] = [piecesOf(here), piecesOf(there), piecesOf(known.after)];
  for (const [name, before] of piecesOf(known.before)) {
    const [mine, other, last] = [all.get(name), theirs.get(name), sent.get(name)];
    if (!mine || !other) continue;
    const isOfBoth =
      mine.says !== before.says && other.says !== before.says && other.says !== last?.says;
    if (!isOfBoth && !disputedBefore.has(name)) continue;
    const hasMine = other.words.includes(mine.words);
    const hasTheirs = mine.words.includes(other.words);
    // He has gone on with what was written here.
    if (hasMine && (hasTheirs || mine.says === last?.says)) continue;
    own.add(name);
    if (!hasTheirs) disputed.add(name);
  }
  return { own, disputed };
}

/** Those that say something else than before. */
export function changedPieces(before: Pieces, after: Pieces): string[] {
  const then = piecesOf(before);
  const now = [...piecesOf(after)];
  return now
    .filter(([name, { says }]) => says !== (then.get(name)?.says ?? ""))
    .map(([name]) => name);
}

/** By the id of the question, or by field and language. */
function piecesOf({ title, description, items = [] }: Partial<Pieces>): Map<string, Piece> {
  const texts = Object.entries({ title, description }).flatMap(([field, all]) =>
    Object.entries(all ?? {}).map(([language, text]) => {
      const words = getTextWithoutHtmlTags(text ?? "").trim();
      return [`${field}/${language}`, { says: words, words }] as const;
    }),
  );
  return new Map([...texts, ...items.map((item) => [item.id!, answerIn(item)] as const)]);
}

function answerIn(item: FormFieldConfig): Piece {
  const parts = Object.entries(answerOf(item)).map(([name, part]) => {
    const given = [part].flat().filter(isThere);
    const all = given.map((one) =>
      typeof one === "object" ? [one.rowId, one.columnId] : String(one).trim(),
    );
    return all.length > 0 ? `${name}: ${all.join()}` : "";
  });
  return { says: parts.filter(Boolean).join("\n"), words: wordsIn(item).trim() };
}

function wordsIn({ type, value, otherValue }: FormFieldConfig): string {
  // Whoever has written 15 has not written 5.
  if (type === "NUMBER") return isThere(value) ? `=${value};` : "";
  return String((type.endsWith("TEXT") ? value : otherValue) ?? "");
}

/** Those pieces of a form, and nothing else. */
export function pick(names: ReadonlySet<string>, { title, description, items }: Pieces): Pieces {
  const texts = (field: string, all: object = {}) =>
    Object.fromEntries(
      Object.entries(all).filter(([language]) => names.has(`${field}/${language}`)),
    );
  return {
    title: texts("title", title),
    description: texts("description", description),
    items: items.filter(({ id }) => names.has(id!)),
  };
}

/** Writes them into another state of the form. */
export function put({ title, description, items }: Pieces, form: Pieces): void {
  Object.assign(form.title ?? {}, title);
  Object.assign(form.description ?? {}, description);
  for (const item of items) {
    const question = form.items.find(({ id }) => id === item.id);
    if (question) Object.assign(question, answerOf(item));
  }
}
