import type { FormInstance } from "@/common/forms/form";
import type { FormFilling } from "./form-filling";

/**
 * Forms that somebody has left while words or files were still on their way. Those of visitors wait here until
 * they are sent.
 */
export class LeftForms {
  private fillings: FormFilling[] = [];

  add(filling: FormFilling): void {
    const others = this.fillings.filter((one) => one !== filling && one.isUnfinished);
    this.fillings = [...others, filling];
  }

  /** He goes on with it: the back end does not know all of it yet. */
  find(isMeant: (form: FormInstance) => boolean): FormFilling | undefined {
    return this.fillings.find((filling) => filling.isUnfinished && isMeant(filling.form));
  }
}
