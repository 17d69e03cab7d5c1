import type { Restriction } from "../../app/common/users/restriction";
import type { World } from "../world";

/** Anew for each record: people are added to it there. */
export const nobody = (): Restriction => ({ userIds: [], userGroupIds: [] });

export const everybody = (): Restriction => ({ userIds: [], userGroupIds: ["ug1"] });

const isUserGroup = (name: string) => /^ug\d+$/.test(name);

/** People stand in it as in their addresses, and user groups by their ids: "anna, samir, ug4". */
export function restrictionTo(world: World, names: string | readonly string[] = []): Restriction {
  const list = [names].flat().flatMap((text) => text.split(","));
  const all = list.map((name) => name.trim()).filter(Boolean);
  return {
    userIds: all.filter((name) => !isUserGroup(name)).map((name) => world.named(name).id),
    userGroupIds: all.filter(isUserGroup),
  };
}
