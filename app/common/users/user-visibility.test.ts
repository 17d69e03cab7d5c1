import { expect, test, vi } from "vitest";
import { StatisticUserDialogController } from "@/common/statistic-user-dialog/statistic-user-dialog.controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import type { User } from "./user";
import { UserCacheService } from "./user-cache.service";
import { UserDataService } from "./user-data.service";
import { loadUserVisibility, showUsersOfUserGroup } from "./user-visibility";

const DELETED = "common.label.deleted_user_name";

test("the members of a user group are counted and stand by name", async () => {
  const members = ["Żak", "Álvarez", "Meyer"].map(
    (lastname) => ({ id: lastname, lastname }) as User,
  );
  const loadUserVisibility = vi.fn().mockResolvedValue(members);
  provide(UserDataService, { loadUserVisibility });
  const showUsers = vi.fn().mockResolvedValue(null);
  provide(VlModalService, { showUsers });

  await showUsersOfUserGroup("ug2");
  expect(loadUserVisibility).toHaveBeenCalledWith([], ["ug2"]);
  const dialog = new StatisticUserDialogController(showUsers.mock.lastCall![0], vi.fn());
  expect(dialog.title).toBe("common.label.user 3");
  expect(dialog.userIds).toEqual(["Álvarez", "Meyer", "Żak"]);
});

test("somebody who is named in a list and has left is called so, and not an error", async () => {
  provide(UserDataService, { loadUserVisibility: async () => [{ id: "tom" } as User] });
  const reached = await loadUserVisibility([{ userIds: ["tom", "gone"] }]);
  expect(reached.map(({ user }) => user.id)).toEqual(["tom"]);
  const { smallProfile } = inject(UserCacheService).getCachedUser("gone");
  expect(smallProfile).toMatchObject({ deleted: true, userDisplayName: DELETED });
});

test("a user group that can't be loaded says so, and opens nothing", async () => {
  provide(UserDataService, { loadUserVisibility: () => Promise.reject(new Error("offline")) });
  const showUsers = vi.fn();
  const unexpectedError = vi.fn();
  provide(VlModalService, { showUsers });
  provide(NotificationFactory, { unexpectedError });

  await showUsersOfUserGroup("ug2");
  expect(unexpectedError).toHaveBeenCalledOnce();
  expect(showUsers).not.toHaveBeenCalled();
});
