/*
 * Opens the dialogs in which a person picks a day or several attributes, and hands the result to
 * the profile field as text. pickDate leaves the handling of days to selectAnyDay, which also
 * works without a profile field. In both dialogs, an answer of undefined leaves the field as it
 * was.
 */
import dayjs from "dayjs";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { VlPickerService } from "@/ui/date/picker/vl-picker.service";
import { toDate, toServerDate } from "@/ui/date/server-date";
import type { ProfileField } from "./profile-field";

/** Takes and answers days as profiles store them. What is no day counts as none. */
export async function selectAnyDay(
  stored: string | undefined,
  event: Event,
): Promise<string | undefined> {
  const now = dayjs();
  const bounds = {
    min: toServerDate(now.subtract(500, "year")),
    max: toServerDate(now.add(500, "year")),
  };
  // dayjs takes undefined as now but null as invalid, so a missing or empty value opens the picker
  // without a chosen day instead of with today.
  const storedDay = dayjs(stored || null);
  const before = storedDay.isValid() ? toServerDate(storedDay) : undefined;
  const day = await inject(VlPickerService).selectDate(before, bounds, event);
  return day && dayjs(toDate(day)).format("YYYY-MM-DD");
}

export async function pickDate(profileField: ProfileField, event: Event): Promise<void> {
  const day = await selectAnyDay(profileField.field.typed, event);
  if (day) profileField.pick(day);
}

/** The person sees all values and changes those that are for everybody. */
export async function pickAttributes(profileField: ProfileField): Promise<void> {
  const { attributes, chosen, config, isUserHimself } = profileField;
  const system = inject(AppSystemService);
  const language = inject(VlLanguageService);
  const selectOptions = attributes.map(({ multiSelectAttributeId: value, ...attribute }) => ({
    value,
    description: language.getLanguageContentViaContainer(attribute.names) ?? "",
    isChecked: chosen.includes(value),
    disabled: !system.isProtectedButAllowedForCurrentUser(attribute.writeProtection, isUserHimself),
  }));
  const title = config.customFieldConfigDisplayName;
  const options = await inject(VlModalService).showMultiSelect({ title, selectOptions });
  // No answer differs from an empty choice: with nothing checked, the field gets an empty text,
  // while ids 3 and 12 become "3,12".
  if (!options) return;
  const checked = options.filter(({ isChecked }) => isChecked);
  profileField.pick(checked.map(({ value }) => value).join(","));
}
