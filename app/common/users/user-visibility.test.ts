/*
 * Follows a user group from the request for its members to the dialog that lists them, and checks
 * what becomes of people who are missing from the answer and of requests that fail. The cache and
 * the dialog's controller are real; the data service, the modals and the notifications are
 * stubbed.
 */
import { expect, test, vi } from "vitest";
import { RequestFailure } from "@/base/requests/http-client";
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
  // Deliberately out of order. Compared by character code, Álvarez would come after Meyer, so the
  // order expected below shows that accents are respected.
  const members = ["Żak", "Álvarez", "Meyer"].map(
    (lastname) => ({ id: lastname, lastname }) as User,
  );
  const loadUserVisibility = vi.fn().mockResolvedValue(members);
  provide(UserDataService, { loadUserVisibility });
  const showUsers = vi.fn().mockResolvedValue(null);
  provide(VlModalService, { showUsers });

  await showUsersOfUserGroup("ug2");
  expect(loadUserVisibility).toHaveBeenCalledWith([], ["ug2"]);
  // Builds the real controller from the options that the modal service was given, so title and
  // order are checked as the dialog would have them.
  const dialog = new StatisticUserDialogController(showUsers.mock.lastCall![0], vi.fn());
  expect(dialog.title).toBe("common.label.user 3");
  expect(dialog.userIds).toEqual(["Álvarez", "Meyer", "Żak"]);
});

test("somebody who is named in a list and has left is called so, and not an error", async () => {
  provide(UserDataService, { loadUserVisibility: async () => [{ id: "tom" } as User] });
  const reached = await loadUserVisibility([{ userIds: ["tom", "gone"] }]);
  expect(reached.map(({ user }) => user.id)).toEqual(["tom"]);
  // Without `addMissingAsDeleted` the missing person isn't returned, yet the cache now has an
  // entry for the id, marked as deleted, so that lists can still show a name.
  const { smallProfile } = inject(UserCacheService).getCachedUser("gone");
  expect(smallProfile).toMatchObject({ deleted: true, userDisplayName: DELETED });
});

test.each([
  { status: 500, told: 1 },
  // The sign-in ends, and the next screen says so.
  { status: 401, told: 0 },
])("a user group that can't be loaded opens nothing: $status", async ({ status, told }) => {
  const failure = new RequestFailure(status, undefined, {}, { method: "GET", url: "" });
  provide(UserDataService, { loadUserVisibility: () => Promise.reject(failure) });
  const showUsers = vi.fn();
  const unexpectedError = vi.fn();
  provide(VlModalService, { showUsers });
  provide(NotificationFactory, { unexpectedError });

  // Must resolve although the request is rejected; an error that got through would fail the test
  // here.
  await showUsersOfUserGroup("ug2");
  expect(unexpectedError).toHaveBeenCalledTimes(told);
  expect(showUsers).not.toHaveBeenCalled();
});
