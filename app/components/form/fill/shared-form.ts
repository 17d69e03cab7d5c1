import { EditedRecord } from "@/base/records/edited-record";
import { plain, replaceInPlace } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import type { FormFieldConfig, FormInstance } from "@/common/forms/form";
import { arrangeAnswer } from "@/common/forms/questions/question-types";
import { layFormOver } from "./lay-form-over";

/**
 * A form that others may fill in at the same time: all those it waits for, or the same person in another
 * window. The back end keeps the last form that was sent to it, whole.
 */
export class SharedForm extends EditedRecord<FormInstance> {
  /** What the back end had before the last save, and what it got. */
  private lastSave?: { before: FormInstance; after: FormInstance };

  constructor(
    form: FormInstance,
    /** As the back end has it by now. Nothing where nobody else can have it. */
    private readonly load: () => Promise<FormInstance | undefined>,
  ) {
    super(arranged(form));
  }

  override async save<R>(send: (form: FormInstance) => Promise<R>): Promise<R> {
    await this.takeNews();
    const before = plain(this.before);
    return super.save(async (after) => {
      const answer = await send(after);
      this.lastSave = { before, after };
      return answer;
    });
  }

  /**
   * Shows what others have written meanwhile. Of two who save at the same moment, one takes away what the
   * other has written: that counts as a change again, and is still to be saved.
   */
  async takeNews(): Promise<FormInstance | undefined> {
    const form = await this.load();
    if (!form) return undefined;
    const present = arranged(form);
    const { before, after } = this.lastSave ?? { before: present, after: present };
    this.lastSave = undefined;
    const shown = this.layOver(layFormOver(after, before, present));
    // Files on their way, and whoever is writing, hold on to their question.
    shown.items.forEach((item, place) =>
      replaceInPlace(this.draft.items as never, String(place), item),
    );
    replaceInPlace(this as never, "draft", shown);
    this.before = structuredClone(present);
    return form;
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
}

const arranged = (form: FormInstance): FormInstance => ({
  ...form,
  items: form.items.map(arrangeAnswer),
});
