import { VlBase64UrlService } from "@/base/session/vl-base64-url.service";
import { AppSystemService, type NamedProfileField } from "@/base/tenant/app-system.service";
import type { ProfilePlace } from "@/common/places/profile-place";
import { Live } from "@/live";
import { inject } from "@/registry";
import { toStoredNumber } from "./decimal-number";
import type { ProfileValues } from "./profile-values";

/** Everybody within some kilometres of a place is looked for. */
export interface SearchedArea {
  place: ProfilePlace;
  kilometers: number;
}

/** What a search for people asks of the company's profile fields. */
export class ProfileFieldSearch extends Live {
  /**
   * What is looked for, by the id of the field, as it is typed: that of a place is the JSON text of a
   * `SearchedArea`. A field that hides keeps it for when it shows again.
   */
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
      if (type === "longitude-latitude") return [`custom${id}`, value && areaForServer(value)];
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

function areaForServer(value: string): string {
  const { place, kilometers }: SearchedArea = JSON.parse(value);
  const { latitude, longitude } = place;
  const criterion = { latitude, longitude, distance: kilometers * 1000, type: "DISTANCE" };
  return inject(VlBase64UrlService).encode(JSON.stringify(criterion));
}
