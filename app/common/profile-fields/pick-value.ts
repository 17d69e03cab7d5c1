import dayjs from "dayjs";
import { VlPickerService } from "@/common/date/picker/vl-picker.service";
import { toDate, toServerDate } from "@/common/date/server-date";
import { VlLanguageService } from "@/common/language/vl-language.service";
import { ServerErrorService } from "@/common/requests/server-error.service";
import { AppSystemService } from "@/common/tenant/app-system.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import type { ProfileField } from "./profile-field";

/** Any day on which somebody who is or was alive can be born, and more. */
export function anyDay() {
  const now = dayjs();
  return {
    min: toServerDate(now.subtract(500, "year")),
    max: toServerDate(now.add(500, "year")),
  };
}

export async function pickDate(profileField: ProfileField, event: Event): Promise<void> {
  const { typed } = profileField.field;
  const before = typed ? toServerDate(dayjs(typed)) : undefined;
  const day = await inject(VlPickerService).selectDate(before, anyDay(), event);
  if (day) profileField.pick(dayjs(toDate(day)).format("YYYY-MM-DD"));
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
  try {
    const title = config.customFieldConfigDisplayName;
    const options = await inject(VlModalService).showMultiSelect({ title, selectOptions });
    if (!options) return;
    profileField.pick(
      options
        .filter(({ isChecked }) => isChecked)
        .map(({ value }) => value)
        .join(","),
    );
  } catch (error) {
    inject(ServerErrorService).report(error, "ProfileField");
  }
}
