import { t } from "@/base/language/texts";
import type { LanguageContainer } from "@/base/language/vl-language.service";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { inject } from "@/registry";
import type { FormChoice } from "../form";

export const inLanguage = (texts?: LanguageContainer): string =>
  inject(VlLanguageService).getLanguageContentViaContainer(texts) ?? "";

/** What somebody has chosen, in words. */
export function titleOf(
  choices: readonly FormChoice[] | undefined,
  id: unknown,
): string | undefined {
  const choice = choices?.find((one) => one.id === id);
  return choice && inLanguage(choice.title);
}

/** "1 file", "3 Images". */
export function countFiles(count: number, kind: "file" | "image"): string {
  const word = {
    file: count === 1 ? t("common.label.file") : t("common.label.files"),
    image: count === 1 ? t("common.label.image") : t("common.label.images"),
  };
  return `${count} ${word[kind]}`;
}
