import { inOrder } from "@/base/utils/in-order";
import { inject } from "@/registry";
import { UserCacheService } from "./user-cache.service";
import { loadUserVisibility } from "./user-visibility";

/** The people of a list in order of name. Who is not known yet stands at its beginning, until then. */
export function byName(userIds: readonly string[]): string[] {
  const users = inject(UserCacheService);
  const names = new Map(
    userIds.map((id) => [id, users.getCachedUser(id).smallProfile.userSortName ?? ""]),
  );
  return userIds.toSorted((a, b) => inOrder(names.get(a)!, names.get(b)!));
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
