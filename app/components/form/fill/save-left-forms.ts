import { watch } from "vue";
import { isEqual } from "@/base/utils/is-equal";
import { wait } from "@/base/utils/wait";
import type { FormFieldConfig, FormInstance } from "@/common/forms/form";
import { FormDataService } from "@/common/forms/form-data.service";
import { sortQuestions } from "@/common/forms/questions/sort-questions";
import { inject } from "@/registry";
import { namesOfLeftChanges, takeLeftChanges } from "@/ui/forms/left-changes";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { FORM, FormFilling } from "./form-filling";
import { tellRefusal, wordsOf } from "./lost-words";

/** Without an answer, it asks again after this time. */
const PAUSE = 5_000;

/** The form is gone, or the person may not see it any more. */
const REFUSALS = [400, 403, 404];

const underWay = new Set<string>();

/** The last words of forms, which had not arrived when the app or a sign-in ended, go on their way again. */
export function saveLeftForms(): void {
  watch(
    namesOfLeftChanges,
    (names) => names.filter((name) => name.startsWith(FORM)).forEach((name) => void save(name)),
    { immediate: true },
  );
}

async function save(name: string): Promise<void> {
  if (underWay.has(name)) return;
  underWay.add(name);
  const errors = inject(ServerErrorService);
  // Whoever opens the form meanwhile takes them along.
  while (namesOfLeftChanges().includes(name)) {
    try {
      const form = await inject(FormDataService).loadForm(name.slice(FORM.length));
      new FormFilling(sortQuestions(form), { onSent() {}, onGone() {} }).finish();
    } catch (error) {
      if (REFUSALS.includes(errors.getStatusCode(error)!)) takeLeftChanges(name).forEach(tellLost);
      else await wait(PAUSE);
    }
  }
  underWay.delete(name);
}

function tellLost(changes: unknown): void {
  const { before, after } = changes as Record<"before" | "after", Partial<FormInstance>>;
  const isSame = (item: FormFieldConfig) => before.items?.some((other) => isEqual(item, other));
  const words = wordsOf(after, after.items?.filter((item) => !isSame(item)) ?? []);
  if (words) tellRefusal("gone", words);
}
