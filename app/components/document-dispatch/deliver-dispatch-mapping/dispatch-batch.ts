import type { DocumentDispatchMappingEntry } from "@/common/document-dispatch/dispatch";

/** What becomes of files whose name is there already. */
export type SameNameChoice = "REPLACE" | "KEEP_BOTH" | "SKIP" | "CANCEL";

type Entry = Pick<DocumentDispatchMappingEntry, "id" | "documentName">;

/** Some systems write the same letter in two ways. */
const keyOf = (name: string) => name.normalize("NFC");

/** Files that are to join the documents of a dispatch. People hold the same name for the same document. */
export class DispatchBatch {
  /** By name, the first one of the dispatch. */
  private readonly former = new Map<string, string>();
  private readonly known: ReadonlySet<string>;

  constructor(
    private readonly files: readonly File[],
    present: readonly Entry[],
  ) {
    this.known = new Set(present.map(({ id }) => id));
    for (const { id, documentName } of present.toReversed()) {
      this.former.set(keyOf(documentName), id);
    }
  }

  /** Also two of the files may have one name, when they come out of several folders. */
  get hasSameNames(): boolean {
    const names = new Set(this.files.map(({ name }) => keyOf(name)));
    return names.size < this.files.length || [...names].some((name) => this.former.has(name));
  }

  filesToSend(choice: SameNameChoice): File[] {
    if (choice === "CANCEL") return [];
    if (choice === "KEEP_BOTH") return [...this.files];
    const isReplacing = choice === "REPLACE";
    const byName = new Map<string, File>();
    for (const file of this.files) {
      const name = keyOf(file.name);
      if (isReplacing || !(byName.has(name) || this.former.has(name))) byName.set(name, file);
    }
    return [...byName.values()];
  }

  /** The id of the document that a file has taken the place of. */
  formerOf({ name }: File): string | undefined {
    return this.former.get(keyOf(name));
  }

  /** New documents with the name of the file. Somebody else may have added them meanwhile. */
  newOnesLike<E extends Entry>({ name }: File, present: readonly E[]): E[] {
    return present.filter(
      ({ id, documentName }) => !this.known.has(id) && keyOf(documentName) === keyOf(name),
    );
  }
}

/** Documents that are to go out, although their recipient has or gets another one of that name. */
export function namesComingTwice(entries: readonly DocumentDispatchMappingEntry[]): string[] {
  const found = entries.filter(({ userId }) => userId);
  const keyFor = ({ userId, documentName }: DocumentDispatchMappingEntry) =>
    `${userId} ${keyOf(documentName)}`;
  const seen = new Set<string>();
  const twice = new Set<string>();
  for (const key of found.map(keyFor)) (seen.has(key) ? twice : seen).add(key);
  const coming = found.filter((entry) => entry.state !== "DELIVERED" && twice.has(keyFor(entry)));
  return [...new Set(coming.map(({ documentName }) => documentName))];
}
