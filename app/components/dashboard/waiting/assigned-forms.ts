/*
 * Keeps the assigned forms of one type, fetched in pages of five. Both load and loadMore go
 * through one shared question, so hasFailed speaks for either of them.
 */
import { LatestQuestion } from "@/base/requests/latest-question";
import type { FormInstance, FormType } from "@/common/forms/form";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import { FormsService } from "@/common/forms/forms.service";
import { Live } from "@/live";
import { inject } from "@/registry";

const PAGE = 5;

/** What of one type waits for the person. It is loaded when somebody wants to see it. */
export class AssignedForms extends Live {
  private readonly question = new LatestQuestion();
  /**
   * Undefined until a first answer has come, which an empty list is not.
   */
  list?: FormInstance[];

  constructor(readonly type: FormType) {
    super();
  }

  get count(): number {
    return inject(FormTemplatesService).countAssigned(this.type);
  }

  get hasFailed(): boolean {
    return this.question.hasFailed;
  }

  /** As many as were shown before. */
  async load(): Promise<void> {
    // With 12 shown it asks for 12 again, with none or 2 for 5. An undefined answer leaves the
    // list as it is.
    const present = await this.ask(Math.max(this.list?.length ?? 0, PAGE));
    if (present) this.list = present;
  }

  async loadMore(): Promise<void> {
    // The id of the last form marks where to go on. Without a list it is undefined, and the first
    // page is asked for.
    const next = await this.ask(PAGE, this.list?.at(-1)?.id);
    if (next) this.list = [...(this.list ?? []), ...next];
  }

  private ask(count: number, after?: string): Promise<FormInstance[] | undefined> {
    return this.question.ask(() =>
      inject(FormsService).loadFormAssignments(count, this.type, after),
    );
  }
}
