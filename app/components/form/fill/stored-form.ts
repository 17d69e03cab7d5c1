import { oneWindowAtATime } from "@/base/storage/open-windows";
import type { FormInstance } from "@/common/forms/form";
import type { FormSource } from "@/common/forms/form-source";
import { sortQuestions } from "@/common/forms/questions/sort-questions";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { SharedForm } from "./shared-form";

/** A form that is being filled in, and the calls by which the back end gets it. */
export class StoredForm {
  readonly edited: SharedForm;
  readonly source: FormSource;
  /** With what the back end has refused a form that is gone. Nothing more is sent then. */
  refusal?: unknown;

  constructor(
    form: FormInstance,
    /** The same in all windows. */
    readonly name: string,
    private readonly calls: FormSource,
  ) {
    this.edited = new SharedForm(form, () => this.loadPresent());
    const save = () => this.edited.save((changed) => calls.update(changed));
    this.source = {
      ...calls,
      update: () => this.unlessGone(() => oneWindowAtATime(name, save)),
      process: (action) => this.unlessGone(() => calls.process(action)),
    };
  }

  private async unlessGone<T>(ask: () => Promise<T>): Promise<T> {
    if (this.refusal) throw this.refusal;
    try {
      return await ask();
    } catch (error) {
      if (inject(ServerErrorService).conflict(error)) this.refusal = error;
      throw error;
    }
  }

  private async loadPresent(): Promise<FormInstance | undefined> {
    const { notFound, badRequest } = inject(ServerErrorService);
    try {
      const form = await this.calls.load?.(this.edited.draft.id);
      return form && sortQuestions(form);
    } catch (error) {
      // What has become of it, saving it will tell.
      if (notFound(error) || badRequest(error)) return undefined;
      throw error;
    }
  }
}
