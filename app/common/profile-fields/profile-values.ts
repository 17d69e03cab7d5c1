import { AppSystemService } from "@/base/tenant/app-system.service";
import type { CustomFieldConfig, MultiSelectAttribute } from "@/base/tenant/tenant-properties";
import { inject } from "@/registry";

/** The value of a profile field stands in a person's record under "custom" and the id of the field. */
export type ProfileValues = Record<`custom${string}`, string | undefined>;

/**
 * What a saved profile has to hold of a record: the back end clears what is missing. The company may have
 * fields by now that are not known here, so only those that are known to be switched off are left out.
 */
export function valuesToKeep(record: object): ProfileValues {
  const off = inject(AppSystemService)
    .getUserProfileCustomFields(true)
    .filter(({ enabled }) => enabled === false)
    .map(({ customFieldId }) => `custom${customFieldId}`);
  return Object.fromEntries(
    Object.entries(record).filter(([name]) => name.startsWith("custom") && !off.includes(name)),
  );
}

/** The stored text of a field that offers choices holds the ids of the chosen ones. */
export function chosenIds(value = ""): string[] {
  return value.split(",").filter(Boolean);
}

/** What a field offers to choose, in the order that the company has given it. */
export function attributesInOrder(field: CustomFieldConfig): MultiSelectAttribute[] {
  return (field.multiSelectAttributes ?? []).toSorted((a, b) => a.position - b.position);
}

/** Some fields are only for those who have one of certain values in another one. */
export function appliesTo(
  { visibility }: CustomFieldConfig,
  valueOf: (fieldId: string) => string | undefined,
): boolean {
  if (!visibility) return true;
  return Object.entries(visibility).some(([fieldId, ids]) =>
    chosenIds(valueOf(fieldId)).some((id) => ids.includes(id)),
  );
}
