import { VlLanguageService } from "@/base/language/vl-language.service";
import { inject } from "@/registry";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";
import type { FormFieldConfig, FormFieldType, FormInstance } from "./form";

const SAYING: FormFieldType[] = ["TEXT", "PARAGRAPH_TEXT", "DATE", "NUMBER"];

/** By which people tell the forms of a template from each other. Without an answer, no later one stands in. */
export function prepareInfoForFirstQuestionAndAnswer({
  items,
}: Pick<FormInstance, "items">): { question: string; answer: string } | undefined {
  const first = items.find(({ type }) => SAYING.includes(type));
  const answer = first && writeAnswer(first);
  if (!answer) return undefined;
  const question = inject(VlLanguageService).getLanguageContentViaContainer(first.title) ?? "";
  return { question, answer };
}

function writeAnswer({ type, value, year, month, day }: FormFieldConfig): string {
  if (type !== "DATE") return String(value ?? "");
  const date = year && new Date(year, month ?? 0, day ?? 1);
  return date ? inject(VlDateFormatService).format(date, "ll") : "";
}
