/*
 * Finds the title of a choice by its id, and writes counts of files and images with the singular
 * and plural word at hand.
 */
import { counted } from "@/base/language/numbers";
import { t } from "@/base/language/texts";
import type { FormChoice } from "../form";
import { textOf } from "../questions/question-types";

/** What somebody has chosen, in words. */
export function titleOf(
  choices: readonly FormChoice[] | undefined,
  id: unknown,
): string | undefined {
  // Missing choices and an id that matches none both give undefined.
  const choice = choices?.find((one) => one.id === id);
  return choice && textOf(choice.title);
}

export function countFiles(count: number): string {
  return counted(count, t("common.label.file"), t("common.label.files"));
}

export function countImages(count: number): string {
  return counted(count, t("common.label.image"), t("common.label.images"));
}
