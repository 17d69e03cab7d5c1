import type { Restriction, StoredRestriction } from "../../app/common/users/restriction";
import { reaches } from "../user/people";
import type { DemoUser } from "../user/users";
import type { World } from "../world";

/** Nothing at all reaches everybody, and a list without anybody nobody. */
export function isOpenTo(world: World, restriction: StoredRestriction, user: DemoUser): boolean {
  if (!restriction?.userIds?.length && !restriction?.userGroupIds?.length) return !restriction;
  return reaches(world, complete(restriction), user);
}

export function peopleIn(
  world: World,
  restriction: StoredRestriction,
  tenantKey: string,
): string[] {
  if (!restriction) return [];
  return world
    .usersOf(tenantKey)
    .filter((user) => user.enabled)
    .filter((user) => reaches(world, complete(restriction), user))
    .map(({ id }) => id);
}

/** The app may send null in place of a list. */
const complete = ({ userIds, userGroupIds }: Partial<Restriction>) => ({
  userIds: userIds ?? [],
  userGroupIds: userGroupIds ?? [],
});
