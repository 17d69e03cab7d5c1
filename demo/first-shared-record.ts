import { everybody, nobody, restrictionTo } from "./user/restrictions";
import type { World } from "./world";

export type Names = Record<string, string>;

/** What a calendar or map of the demo company begins with: Ada looks after it, and all of them see it. */
export const firstSharedRecord = (world: World, id: string, names: Names) => ({
  id,
  names,
  types: [],
  entries: [],
  readerRestriction: everybody(),
  authorRestriction: nobody(),
  ownerRestriction: restrictionTo(world, "ada"),
  activeInInternalArea: true,
  activeInPublicArea: false,
});

/** A type of entries in it. */
export const type = (typeId: string, color: string, en: string, de: string) => ({
  typeId,
  color,
  names: { en, de },
});
