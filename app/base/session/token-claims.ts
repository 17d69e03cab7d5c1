import { inject } from "@/registry";
import { VlBase64UrlService } from "./vl-base64-url.service";

/** What a sign-in token says of the person. */
export interface TokenUserClaims {
  id?: string;
  alias?: string;
  roles?: string[];
  /** Each a code, "#" and the id of the group, channel, calendar, map or link. */
  permissions?: string[];
}

/** The codes with which a permission can begin, by what they give access to. */
export type PermissionCode =
  "M" | "O" | "GA" | "CO" | "CA" | "CV" | "CAO" | "CAA" | "CAR" | "MO" | "MA" | "MR" | "LV";

type PermissionFamily = "channels" | "calendars" | "maps" | "links";

const FAMILIES: Record<PermissionFamily, PermissionCode[]> = {
  channels: ["CO", "CA", "CV"],
  calendars: ["CAO", "CAA", "CAR"],
  maps: ["MO", "MA", "MR"],
  links: ["LV"],
};

/** Reads a token. Its signature is the back end's business. */
export function readClaims(token: string): TokenUserClaims {
  const payload = JSON.parse(inject(VlBase64UrlService).decode(token.split(".")[1] ?? ""));
  return JSON.parse(payload.user);
}

/** The families of which the two sets of permissions differ. One that was empty before never counts. */
export function changedFamilies(before: Set<string>, now: Set<string>): PermissionFamily[] {
  return (Object.keys(FAMILIES) as PermissionFamily[]).filter((family) => {
    const isOfFamily = (permission: string) =>
      FAMILIES[family].includes(permission.split("#")[0] as PermissionCode);
    const old = [...before].filter(isOfFamily);
    const current = [...now].filter(isOfFamily);
    return (
      old.length > 0 && (old.length !== current.length || old.some((entry) => !now.has(entry)))
    );
  });
}
