import { Live } from "@/live";
import { inject } from "@/registry";
import { atLeast, Field, required } from "@/ui/forms/field";
import { ServerErrorService } from "@/ui/notification/server-error.service";

const REFUSALS = ["TOO_COMMON", "TOO_WEAK"] as const;

/** A password that somebody chooses. The last word on it has the back end. */
export class NewPassword extends Live {
  refusal?: (typeof REFUSALS)[number];

  readonly field = new Field<string>("", {
    rules: {
      required,
      minlength: atLeast(8),
      space: (password) => !password.includes(" "),
    },
    onChange: () => (this.refusal = undefined),
  });

  /** Shows why the back end has refused it. Answers false when the failure has another reason. */
  takeRefusal(error: unknown): boolean {
    const errors = inject(ServerErrorService);
    this.refusal = REFUSALS.find((reason) => errors.isViolated(error, "password", reason));
    return this.refusal !== undefined;
  }
}
