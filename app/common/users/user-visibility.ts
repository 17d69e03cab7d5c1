import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { type StoredRestriction, unite } from "./restriction";
import { UserCacheService } from "./user-cache.service";
import { UserDataService } from "./user-data.service";
import type { UserWrapper } from "./user-wrapper";

/**
 * Everybody whom one of the restrictions reaches, by name or by a user group. Those who are named and
 * have left are missing, unless they are asked for.
 */
export async function loadUserVisibility(
  restrictions: readonly StoredRestriction[],
  { addMissingAsDeleted = false } = {},
): Promise<UserWrapper[]> {
  const cache = inject(UserCacheService);
  const { userIds, userGroupIds } = unite(restrictions);
  const records = await inject(ServerErrorService).logged(
    "UserCacheService: Error loading user visibility",
    inject(UserDataService).loadUserVisibility(userIds, userGroupIds),
  );
  const reached = await cache.takeAll(records);
  const missing = new Set(userIds);
  for (const id of reached) missing.delete(id);
  for (const id of missing) cache.noteLeft(id);
  const listed = addMissingAsDeleted ? [...reached, ...missing] : reached;
  return listed.map((id) => cache.getCachedUser(id));
}

/** Opens the list of those who belong to a user group. */
export async function showUsersOfUserGroup(userGroupId: string): Promise<void> {
  try {
    const users = await loadUserVisibility([{ userGroupIds: [userGroupId] }]);
    const userIds = users.map(({ user }) => user.id);
    void inject(VlModalService).showUsers({ userIds, headerTranslationKey: "common.label.user" });
  } catch (error) {
    inject(ServerErrorService).report(error, "Error loading the people of a user group");
  }
}
