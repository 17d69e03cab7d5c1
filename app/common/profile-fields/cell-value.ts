/*
 * Chooses the cell by the type of the field: numbers and days are converted only if they can be
 * read, and otherwise stay as stored, so no content is lost.
 */
import dayjs from "dayjs";
import { VlLanguageService } from "@/base/language/vl-language.service";
import type { CustomFieldConfig } from "@/base/tenant/tenant-properties";
import { inject } from "@/registry";
import type { Cell } from "@/ui/spreadsheets/write-spreadsheet";
import { chosenIds } from "./profile-values";

/** A stored value as a spreadsheet takes it: one can reckon with numbers and sort by days. */
export function toCellValue(value: string | undefined, field: CustomFieldConfig): Cell {
  if (!value) return value;
  if (field.type === "multi-select") return namesOf(chosenIds(value), field);
  if (field.type === "number") return isDecimal(value) ? Number(value) : value;
  if (field.type === "date") return dayjs(value).isValid() ? dayjs(value).toDate() : value;
  return value;
}

function namesOf(ids: string[], { multiSelectAttributes = [] }: CustomFieldConfig): Cell {
  const languages = inject(VlLanguageService);
  const names = ids.map((id) => {
    const chosen = multiSelectAttributes.find((one) => one.multiSelectAttributeId === id);
    return languages.getLanguageContentViaContainer(chosen?.names);
  });
  // If no id has a name, the cell is undefined and not an empty text.
  return names.filter(Boolean).join("; ") || undefined;
}

/**
 * Number alone would also take "0x10" as 16 and blanks as 0; "12,50" fails here and stays text.
 */
const isDecimal = (text: string) => /^\s*[-+]?(\d+(\.\d*)?|\.\d+)(e[-+]?\d+)?\s*$/i.test(text);
