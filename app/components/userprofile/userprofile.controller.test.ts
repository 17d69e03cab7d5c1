/*
 * Checks what UserProfileController makes of its first load: a failure, an account that is gone,
 * and a person who may still be sent a code. The constructor starts that load and injects
 * services, so each test provides its fakes first, then builds the controller and waits until the
 * load has settled.
 */
import { expect, test, vi } from "vitest";
import { RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { AppSystemService } from "@/base/tenant/app-system.service";
import type { User } from "@/common/users/user";
import { UserCacheService } from "@/common/users/user-cache.service";
import { deriveSmallProfile } from "@/common/users/user-wrapper";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { UserProfileController } from "./userprofile.controller";

/**
 * A timer fires after the promise callbacks that are already queued. The fakes answer at once, so
 * load has finished by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

test.each([
  { isLeft: false, told: 1 },
  { isLeft: true, told: 0 },
])("a profile that cannot be loaded says so only to who waits for it: $isLeft", async (row) => {
  const unexpectedError = vi.fn();
  provide(NotificationFactory, { unexpectedError });
  // Nothing is cached, so the failed refresh leaves no person to show; otherwise load would keep
  // the cached one and stay silent.
  provide(UserCacheService, {
    isUserInCache: () => false,
    refreshUser: () => Promise.reject(new Error("No answer")),
  });
  const controller = new UserProfileController({ userId: "u1" }, () => {});
  // The load has already begun, but its failure is handled only after this line, so it finds the
  // controller ended and reports nothing.
  if (row.isLeft) controller.end();
  await settled();
  expect(unexpectedError).toHaveBeenCalledTimes(row.told);
});

test("a link to somebody who has left shows that the account is deleted", async () => {
  const unexpectedError = vi.fn();
  provide(NotificationFactory, { unexpectedError });
  provide(UserCacheService, {
    isUserInCache: () => false,
    // Status 404 is what sets this apart from the failure above: load puts a deleted user in place
    // and returns before it reports.
    refreshUser: () => Promise.reject(new RequestFailure(404, {}, {}, { method: "GET", url: "" })),
  });
  const controller = new UserProfileController({ userId: "u1" }, () => {});
  await settled();
  expect(controller.userWrapper?.smallProfile.userDisplayName).toBe(
    "common.label.deleted_user_name",
  );
  expect(unexpectedError).not.toHaveBeenCalled();
});

test.each([
  { of: { state: "INVITED" }, mayInvite: true, maySendCode: true },
  { of: { state: "INVITED" }, mayInvite: false, maySendCode: false },
  { of: { state: "CONFIRMED" }, mayInvite: true, maySendCode: false },
] as const)("who may invite ($mayInvite) sends codes to $of: $maySendCode", async (row) => {
  // The wrapper is derived from this record, so the controller sees a person with an account that
  // is not deleted. That matters because maySendCode reads the state only from such a person.
  const user = { id: "u1", enabled: true, ...row.of } as User;
  provide(UserService, { getUserId: () => "me", signedIn: () => true });
  provide(AppSystemService, { mayInvite: () => row.mayInvite });
  provide(UserCacheService, {
    isUserInCache: () => false,
    refreshUser: async () => ({ user, smallProfile: deriveSmallProfile(user) }),
  });
  const controller = new UserProfileController({ userId: "u1" }, () => {});
  await settled();
  // Both conditions must hold: CONFIRMED gives false even to a viewer who may invite.
  expect(controller.maySendCode).toBe(row.maySendCode);
});
