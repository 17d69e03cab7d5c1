import { reactive } from "vue";
import { t } from "@/base/language/texts";

/** Below the words of a popup: a text that would be lost with it. */
export const wordsToCopy = (value: string) =>
  reactive({ type: "textarea" as const, label: t("form-template-view.label.your_text"), value });
