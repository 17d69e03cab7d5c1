import { type Changes, EditedRecord } from "@/base/records/edited-record";
import { plain, replaceInPlace } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import type { FormFieldConfig, FormInstance } from "@/common/forms/form";
import { arrangeAnswer } from "@/common/forms/questions/question-types";
import { changedPieces, compare, type Pieces, pick, put } from "./form-pieces";
import { layFormOver } from "./lay-form-over";

interface FormChanges extends Changes<FormInstance> {
  disputed?: string[];
}

/**
 * A form that others may fill in at the same time: all those it waits for, or the same person in another
 * window. The back end keeps the last form that was sent to it, whole.
 */
export class SharedForm extends EditedRecord<FormInstance> {
  /** What the back end had before the last save, and what it was sent. Its answer may have got lost. */
  private lastSave?: { before: FormInstance; after: FormInstance };
  /** Pieces that were written here and, in other words, by somebody else. Until it is decided, his are saved. */
  private disputed: ReadonlySet<string> = new Set();
  /** Pieces in which others have written, when it was asked for the last time. */
  changedByOthers: string[] = [];

  constructor(
    form: FormInstance,
    /** As the back end has it by now. Nothing where nobody else can have it. */
    private readonly load: () => Promise<FormInstance | undefined>,
  ) {
    super(arranged(form));
  }

  get isDisputed(): boolean {
    return this.disputed.size > 0;
  }

  /** There is more to save than what has to be decided first. */
  get canBeSaved(): boolean {
    if (!this.isDisputed || !this.hasChanges) return this.hasChanges;
    return !isEqual(this.withoutDisputed(this.takeCopy()), plain(this.before));
  }

  override async save<R>(send: (form: FormInstance) => Promise<R>): Promise<R> {
    await this.takeNews();
    const before = plain(this.before);
    return super.save((form) => {
      const after = this.withoutDisputed(form);
      this.lastSave = { before, after };
      return send(after);
    });
  }

  /**
   * Shows what others have written meanwhile. Of two who save at the same moment, one takes away what the
   * other has written: that counts as a change again, and is still to be saved. In another window of the
   * same person, it was meant.
   */
  async takeNews(isOfSamePerson = false): Promise<FormInstance | undefined> {
    const form = await this.load();
    if (!form) {
      // What somebody has seen already would hold it up for ever.
      this.changedByOthers = [];
      return undefined;
    }
    if (isOfSamePerson) this.lastSave = undefined;
    const present = arranged(form);
    const here = this.takeCopy();
    const stored = plain(this.before);
    const known = plain(this.lastSave) ?? { before: stored, after: stored };
    const shown = this.layOver(layFormOver(known.after, known.before, present));
    const { own, disputed } = compare(here, present, known, this.disputed);
    put(pick(own, here), shown);
    this.lastSave = undefined;
    this.disputed = disputed;
    this.changedByOthers = [...changedPieces(here, shown), ...disputed];
    // Files on their way, and whoever is writing, hold on to their question.
    shown.items.forEach((item, place) =>
      replaceInPlace(this.draft.items as never, String(place), item),
    );
    replaceInPlace(this as never, "draft", shown);
    this.before = structuredClone(present);
    return form;
  }

  /** With the next save, what was written here takes the place of the others' words. */
  insist(): void {
    this.changedByOthers = this.changedByOthers.filter((name) => !this.disputed.has(name));
    this.disputed = new Set();
  }

  /** Shows the others' words, and answers those that have stood here. */
  giveIn(): Pieces {
    const own = pick(this.disputed, this.takeCopy());
    this.withoutDisputed(this.draft);
    this.disputed = new Set();
    return own;
  }

  override reset(): void {
    super.reset();
    this.disputed = new Set();
  }

  override takeChanges(): FormChanges {
    return { ...super.takeChanges(), disputed: [...this.disputed] };
  }

  override giveBack(changes: FormChanges): void {
    super.giveBack(changes);
    const { before, disputed } = changes;
    const known = { before, after: before };
    const found = compare(this.takeCopy(), this.before, known, new Set(disputed));
    this.disputed = new Set([...this.disputed, ...found.disputed]);
  }

  protected override merge<R extends object>(
    present: R,
    before: Partial<FormInstance>,
    after: Partial<FormInstance>,
  ): R {
    return layFormOver(present as R & FormInstance, before, after);
  }

  /** The back end has another answer to it. */
  isUnsaved(question: FormFieldConfig): boolean {
    return !isEqual(
      plain(question),
      plain(this.before).items.find(({ id }) => id === question.id),
    );
  }

  private withoutDisputed(form: FormInstance): FormInstance {
    put(pick(this.disputed, structuredClone(plain(this.before))), form);
    return form;
  }
}

const arranged = (form: FormInstance): FormInstance => ({
  ...form,
  items: form.items.map(arrangeAnswer),
});
