import { inject } from "@/registry";
import { UserCacheService } from "./user-cache.service";
import { loadUserVisibility } from "./user-visibility";

/** The people of a list in order of name. */
export function byName(userIds: readonly string[]): string[] {
  const { plainUsers } = inject(UserCacheService);
  const nameOf = (id: string) => plainUsers[id]?.smallProfile.userSortName ?? "";
  return userIds.toSorted((a, b) => nameOf(a).localeCompare(nameOf(b)));
}

/** Lists name people by what the app knows of them. One request asks for all who are missing. */
export async function makeKnown(userIds: readonly string[]): Promise<void> {
  const unknown = unknownOf(userIds);
  if (unknown.length > 0) await loadUserVisibility([{ userIds: unknown }]);
}

export function unknownOf(userIds: readonly string[]): string[] {
  const users = inject(UserCacheService);
  return userIds.filter((id) => !users.isUserInCache(id));
}
