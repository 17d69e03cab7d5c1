import { isRecord, noted } from "@/base/storage/noted";
import { plain, replaceInPlace } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import { omit } from "@/base/utils/omit";
import { Live } from "@/live";
import { layOver } from "./lay-over";
import { takeGivenIds } from "./take-given-ids";
import { WrittenTexts } from "./written-texts";

export interface Changes<T> {
  before: Partial<T>;
  after: Partial<T>;
}

/** A record while somebody edits it. Others may change it meanwhile, and lose nothing by that. */
export class EditedRecord<T extends object> extends Live {
  readonly draft: T;
  /** What changes are reckoned against. */
  protected before: T;
  /** Grows with every edit: the plain data are compared, as reading live ones costs much more. */
  private edits = 0;
  isSaving = false;
  private news?: T;
  /** What was sent last, and the record as it was then. The answer may have got lost. */
  private lastSent?: { sent: T; known: object };
  readonly written = new WrittenTexts(() => ({
    before: plain(this.before),
    after: plain(this.draft),
  }));
  /** Somebody has tried to save it: what is missing shows. */
  wasChecked = false;

  constructor(record: T) {
    super();
    this.draft = noted(copy(record), () => this.edits++);
    this.before = copy(record);
  }

  /** Screens that show it follow what is typed. */
  get hasChanges(): boolean {
    void this.edits;
    return !isEqual(plain(this.draft), plain(this.before));
  }

  hasChanged(field: keyof T): boolean {
    void this.edits;
    return !isEqual(plain(this.draft)[field], plain(this.before)[field]);
  }

  /** As it stands now. What is typed later does not reach it. */
  takeCopy(): T {
    return copy(this.draft);
  }

  /** Before anything is sent again: what was sent before may be in the record by now. */
  catchUp(present: object): void {
    if (this.lastSent) {
      const { sent, known } = plain(this.lastSent);
      takeGivenIds({ sent, known, own: this.draft, present });
      const hasArrived = isEqual(this.merge(present, plain(this.before), copy(sent)), present);
      if (hasArrived) this.before = sent;
    }
    this.lastSent = { sent: copy(this.draft), known: copy(present) };
  }

  /** What was changed here, laid over the record as it is now. */
  layOver<R extends object>(present: R): R {
    return this.merge(present, plain(this.before), copy(this.draft));
  }

  /** What stands changed, to be laid over the record another time. */
  takeChanges(): Changes<T> {
    const [before, after] = [plain(this.before), plain(this.draft)];
    const isKept = (field: keyof T) => this.hasChanged(field) && !this.isSecret(field);
    const others = (Object.keys({ ...before, ...after }) as (keyof T)[]).filter((f) => !isKept(f));
    const changesIn = (record: T) => copy(omit(record, ...others)) as Partial<T>;
    return { before: this.written.withOrigins(changesIn(before)), after: changesIn(after) };
  }

  giveBack({ before, after }: Changes<T>): void {
    this.written.join({ before, after });
    const [present, own] = [copy(this.draft), copy(after)];
    // They may have been sent before they were left.
    takeGivenIds({ sent: own, known: before, present });
    replaceInPlace(this as never, "draft", this.merge(present, before, own));
  }

  /** How changes are laid over a record. Where parts of it belong together, only its owner knows. */
  protected merge<R extends object>(present: R, before: Partial<T>, after: Partial<T>): R {
    return layOver(present, before, after);
  }

  /** Of passwords and keys, nothing is kept. */
  protected isSecret(_field: keyof T): boolean {
    return false;
  }

  /** Once it is saved, only what was changed since it was sent still counts as a change. */
  async save<R>(send: (record: T) => Promise<R>): Promise<R> {
    const sent = copy(this.draft);
    this.isSaving = true;
    try {
      const answer = await send(sent);
      this.before = sent;
      this.lastSent = undefined;
      this.written.forget();
      return answer;
    } finally {
      this.isSaving = false;
      if (this.news) this.follow(this.news);
    }
  }

  /** Shows what others have changed meanwhile, but for what was changed here, too. */
  follow(present: T): void {
    // It may hold what is just being saved, and new entries would be there twice.
    this.news = this.isSaving ? present : undefined;
    if (this.isSaving) return;
    this.written.rebase(() => {
      replaceInPlace(this as never, "draft", this.layOver(copy(present)));
      this.before = copy(present);
    });
  }

  /** Drops all changes. */
  reset(): void {
    replaceInPlace(this as never, "draft", copy(this.before));
    this.written.forget();
  }

  /** An editor writes some texts in another way than they are stored. That is no change, of nobody's. */
  protected restate(fields: Partial<T>): void {
    const stored = plain(this.before);
    this.before = { ...stored, ...fields };
    this.written.join({ before: stored, after: this.before });
  }
}

/** Editing leaves live objects in lists, which `structuredClone` refuses. */
function copy<T>(value: T): T {
  const data: unknown = plain(value);
  if (Array.isArray(data)) return data.map(copy) as T;
  if (!isRecord(data)) return data as T;
  return Object.fromEntries(Object.entries(data).map(([name, part]) => [name, copy(part)])) as T;
}
