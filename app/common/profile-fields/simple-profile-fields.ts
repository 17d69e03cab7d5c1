import { Field } from "@/common/forms/field";
import { AppSystemService } from "@/common/tenant/app-system.service";
import { inject } from "@/registry";

/** The value of a profile field stands in a person's record under "custom" and the id of the field. */
export type ProfileValues = Record<`custom${string}`, string | undefined>;

const TYPES = ["text", "number", "date"] as const;

/** One field of a person's own profile, in a form. */
export interface SimpleProfileField {
  id: string;
  label: string;
  type: (typeof TYPES)[number];
  isWritable: boolean;
  field: Field;
}

/** Those of a person's own profile fields that one line of input can fill in. */
export function simpleProfileFields(values: ProfileValues): SimpleProfileField[] {
  const system = inject(AppSystemService);
  return system.getUserProfileCustomFields().flatMap((config) => {
    const { customFieldId: id, customFieldConfigDisplayName: name, visibility } = config;
    const type = TYPES.find((simple) => simple === config.type);
    const isReadable = system.isProtectedButAllowedForCurrentUser(config.readProtection, true);
    const isWritable = system.isProtectedButAllowedForCurrentUser(config.writeProtection, true);
    if (!type || visibility || !isReadable) return [];
    const isRequired = config.mandatory && isWritable;
    const field: Field = new Field(values[`custom${id}`] ?? "", {
      rules: { required: (value) => !isRequired || value.trim() !== "" },
    });
    return { id, label: isRequired ? `${name} *` : name, type, isWritable, field };
  });
}
