/*
 * Checks what saveUnchanged sends, and that it sends nothing without a fresh record. The data
 * service, the cache and the notifications are replaced through provide before the service is
 * injected, since it looks up most of them when it is created.
 */
import { expect, test, vi } from "vitest";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ProfileEditsService } from "./profile-edits.service";
import type { User } from "./user";
import { UserCacheService } from "./user-cache.service";
import { UserDataService } from "./user-data.service";

/**
 * Each custom value stands for one case: custom1 has an enabled field, custom2 a disabled one, and
 * custom3 a field that the list of the app system below does not have.
 */
const stored = {
  id: "u1",
  firstname: "Anna",
  lastname: "Just-Married",
  email: "anna@corvane.example",
  notSearchable: true,
  custom1: "12",
  custom2: "no longer in use",
  custom3: "of a field that is new to the company",
} as unknown as User;

test("a profile that is saved unchanged keeps what somebody else has just changed", async () => {
  const updateUserProfile = vi.fn(async () => ({}));
  provide(UserDataService, { loadUser: async () => stored, updateUserProfile });
  provide(UserCacheService, { refreshUser: async () => ({}) as never });
  provide(AppSystemService, {
    getUserProfileCustomFields: () =>
      [
        { customFieldId: "1", enabled: true },
        { customFieldId: "2", enabled: false },
      ] as never,
  });
  provide(NotificationFactory, { success: vi.fn() });
  await inject(ProfileEditsService).saveUnchanged("u1");
  // The unset phone number and alias are passed as undefined, which this comparison treats like
  // missing keys. A disabled field's value is left out, an unknown field's value is kept.
  expect(updateUserProfile).toHaveBeenCalledExactlyOnceWith("u1", {
    firstname: "Anna",
    lastname: "Just-Married",
    email: "anna@corvane.example",
    searchable: false,
    customFields: { custom1: "12", custom3: stored.custom3 },
  });
});

test("nothing is saved while the present record can't be had", async () => {
  const updateUserProfile = vi.fn();
  const error = vi.fn();
  provide(UserDataService, { loadUser: () => Promise.reject(new Error()), updateUserProfile });
  // Empty on purpose: a save that went on to refresh the person would fail here.
  provide(UserCacheService, {});
  provide(NotificationFactory, { error, hide() {} });
  expect(await inject(ProfileEditsService).saveUnchanged("u1")).toBe(false);
  expect(updateUserProfile).not.toHaveBeenCalled();
  expect(error).toHaveBeenCalledOnce();
});
