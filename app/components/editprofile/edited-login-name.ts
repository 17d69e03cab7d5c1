import type { UserWrapper } from "@/common/users/user-wrapper";
import { Live } from "@/live";
import { inject } from "@/registry";
import { atMost, Field, required } from "@/ui/forms/field";
import { TakenCheck } from "@/ui/forms/taken-check";
import { ServerErrorService } from "@/ui/notification/server-error.service";

interface Options {
  isRequired: boolean;
  isValid: (value: string) => boolean;
  /** Rejects with 404 when nobody signs in with the value. */
  findOwner: (value: string) => Promise<UserWrapper>;
  /** The usual form of a value that was typed. */
  write: (typed: string) => string;
}

/**
 * The address or number with which somebody signs in, while it is changed. What was there before is
 * always fine, whatever else has been tried.
 */
export class EditedLoginName extends Live {
  readonly field: Field;
  private readonly check = new TakenCheck((value) => this.isSomebodyElses(value));

  constructor(
    private readonly userId: string,
    initial: string,
    private readonly options: Options,
  ) {
    super();
    const ifNew = (rule: (value: string) => boolean) => (value: string) =>
      value === initial || rule(value);
    this.field = new Field(initial, {
      delay: 500,
      rules: {
        required: (value) => !options.isRequired || required(value),
        maxlength: ifNew(atMost(64)),
        invalid: ifNew((value) => !value || options.isValid(value)),
        taken: ifNew((value) => !this.check.found("taken", value)),
        failed: ifNew((value) => !this.check.found("failed", value)),
      },
      onChange: () => this.changed(),
    });
  }

  get isChecking(): boolean {
    return this.check.isRunning;
  }

  /** Somebody else signs in with it, or nobody knows. */
  get isRefused(): boolean {
    return ["taken", "failed"].includes(this.field.error ?? "");
  }

  /** Resolves when it is known whether somebody else has the value. */
  checked(): Promise<void> {
    return this.check.settled();
  }

  private changed(): void {
    const { field } = this;
    field.put(this.options.write(field.typed));
    const isAskable = [undefined, "failed"].includes(field.error);
    if (field.typed && field.hasNewValue() && isAskable) this.check.start(field.typed);
  }

  private async isSomebodyElses(value: string): Promise<boolean> {
    try {
      return (await this.options.findOwner(value)).user.id !== this.userId;
    } catch (error) {
      if (inject(ServerErrorService).notFound(error)) return false;
      throw error;
    }
  }
}
