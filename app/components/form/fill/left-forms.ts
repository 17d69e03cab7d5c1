import { appEvents } from "@/base/events/app-events";
import type { FormInstance } from "@/common/forms/form";
import type { FormFilling } from "./form-filling";

/** Forms that somebody has left while words or files were still on their way. */
export class LeftForms {
  private fillings: FormFilling[] = [];

  constructor() {
    // Whoever signs in next must not find them.
    appEvents.on("user:signout", () => (this.fillings = []));
  }

  add(filling: FormFilling): void {
    this.fillings = [...this.fillings.filter((one) => !one.isSaved), filling];
  }

  /** He goes on with it: the back end does not know all of it yet. */
  find(isMeant: (form: FormInstance) => boolean): FormFilling | undefined {
    return this.fillings.find((filling) => !filling.isSaved && isMeant(filling.form));
  }
}
