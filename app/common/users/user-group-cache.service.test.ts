import { expect, test, vi } from "vitest";
import { provide } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { UserDataService } from "./user-data.service";
import type { UserGroup } from "./user-group";
import { UserGroupCacheService } from "./user-group-cache.service";

test("a user group whose answer was lost is there once when somebody saves it again", async () => {
  const stored: UserGroup[] = [];
  const createUserGroup = vi.fn(async (group: Omit<UserGroup, "id">) => {
    // Stored before the throw: the group exists although the caller sees a failure.
    stored.push({ ...group, id: "ug1" });
    throw new Error("The line was cut");
  });
  provide(UserDataService, { createUserGroup, loadUserGroupsForAdminRealm: async () => stored });
  provide(ServerErrorService, { told: (_, answer) => answer });

  const groups = new UserGroupCacheService();
  const wanted = { title: { en: "Night shift" }, additionalUserIds: ["u3", "u4"] };
  await expect(groups.createUserGroup(wanted)).rejects.toThrow();
  expect((await groups.createUserGroup(wanted)).id).toBe("ug1");
  // The second attempt found "ug1" in the admin list and posted nothing.
  expect(createUserGroup).toHaveBeenCalledOnce();
});
