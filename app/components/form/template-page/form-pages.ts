import { LatestQuestion } from "@/base/requests/latest-question";
import type { FormInstance } from "@/common/forms/form";
import { Live } from "@/live";

/** For those who look for one of them. */
const MANY = 50;

/**
 * Forms that come a page at a time. One more is asked for than is shown: it says whether there are others,
 * and begins the next page.
 */
export class FormPages extends Live {
  /** Missing until they have been loaded once. */
  forms?: FormInstance[];
  hasMore = false;
  readonly question = new LatestQuestion();
  /** Of the back end's answer, drafts included: there it goes on. */
  private last?: string;

  constructor(
    private readonly atFirst: number,
    private readonly ask: (count: number, after?: string) => Promise<FormInstance[]>,
    /** Without it, they stay as the back end answers them. */
    private readonly arrange = (page: FormInstance[]) => page,
  ) {
    super();
  }

  get shown(): FormInstance[] {
    return this.forms?.filter(({ id }) => !this.hasMore || id !== this.last) ?? [];
  }

  async load(count: number): Promise<void> {
    const page = await this.question.ask(() => this.ask(count + 1));
    if (page) this.take([], page, count);
  }

  async loadMore(count: number): Promise<void> {
    const page = await this.question.ask(() => this.ask(count + 1, this.last));
    if (page) this.take(this.forms ?? [], page, count);
  }

  /** Loads on until it finds one, or there are no more. */
  async find(isMeant: (form: FormInstance) => boolean): Promise<FormInstance | undefined> {
    let found = this.forms?.find(isMeant);
    while (!found && (!this.forms || this.hasMore)) {
      // The page may ask at the same time, and only the latest question counts.
      await (this.forms ? this.loadMore(MANY) : this.load(this.atFirst));
      if (this.question.hasFailed) break;
      found = this.forms?.find(isMeant);
    }
    return found;
  }

  private take(before: FormInstance[], page: FormInstance[], count: number): void {
    const known = new Set(before.map(({ id }) => id));
    this.hasMore = page.length > count;
    this.last = page.at(-1)?.id ?? this.last;
    const sent = page.filter(({ id, flowState }) => flowState !== "INIT" && !known.has(id));
    this.forms = [...before, ...this.arrange(sent)];
  }
}
