import { AppSystemService, type NamedProfileField } from "@/base/tenant/app-system.service";
import { Live } from "@/live";
import { inject } from "@/registry";
import { toStoredNumber } from "./decimal-number";
import type { ProfileValues } from "./profile-values";

/** What a search for people asks of the company's profile fields. */
export class ProfileFieldSearch extends Live {
  /** What is looked for, by the id of the field. A field that hides keeps it for when it shows again. */
  readonly values: Record<string, string | undefined> = {};

  /** Those that the person may ask for. */
  get fields(): NamedProfileField[] {
    const system = inject(AppSystemService);
    return system
      .getUserProfileCustomFields()
      .filter(
        (field) =>
          system.isProtectedButAllowedForCurrentUser(field.readProtection) && this.canApply(field),
      );
  }

  /** What is no number is looked for as it stands, and found nowhere: left out, it would find everybody. */
  get criteria(): ProfileValues {
    const asked = this.fields.map(({ customFieldId: id, type }) => {
      const value = this.values[id]?.trim() ?? "";
      return [`custom${id}`, (type === "number" && toStoredNumber(value)) || value];
    });
    return Object.fromEntries(asked.filter(([, value]) => value));
  }

  /** A dependent field is there until the search asks for people who do not have it. */
  private canApply({ visibility }: NamedProfileField): boolean {
    if (!visibility) return true;
    return Object.entries(visibility).some(([fieldId, ids]) => {
      const asked = this.values[fieldId];
      return ids.length > 0 && (!asked || ids.includes(asked));
    });
  }
}
