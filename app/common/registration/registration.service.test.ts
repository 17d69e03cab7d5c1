/*
 * Checks how the registration service picks the field for the second factor and how it follows a
 * group invitation. Stubs for the tenant, the messages, the navigation and the group requests are
 * provided anew before each test, while the shared mocks record what the service did. Each test
 * sets its own fields or user before it injects the service.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { CustomFieldConfig } from "@/base/tenant/tenant-properties";
import { GroupDataService } from "@/common/groups/group-data.service";
import { inject, provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { RegistrationService } from "./registration.service";

const navigateToGroup = vi.fn(async () => undefined);
const confirmInvitation = vi.fn<(code: string) => Promise<string>>();
const error = vi.fn(async (_body: unknown, _title: unknown) => undefined);
/**
 * The tenant stub reads this when it is called, so a test can still assign it after beforeEach.
 */
let fields: CustomFieldConfig[];

beforeEach(() => {
  // The tests compare complete lists of calls, so calls from an earlier case must be forgotten.
  vi.clearAllMocks();
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({
      appKey: "a",
      tenantKey: "t",
      tenantConfigProfileFieldResponseList: fields,
    }),
  });
  provide(NotificationFactory, {
    error,
    showWithSpinner: vi.fn(),
    success: vi.fn(),
    hide: vi.fn(),
  });
  provide(NavigationService, { navigateToGroup });
  provide(GroupDataService, { confirmInvitation });
});

test("of several fields for a second factor the last in order counts, if it is in use", () => {
  const field = (position: number, changes: Partial<CustomFieldConfig> = {}) =>
    ({
      customFieldId: `f${position}`,
      names: { en: `Field ${position}` },
      position,
      enabled: true,
      multiFactorAuth: true,
      ...changes,
    }) as CustomFieldConfig;
  // Position 3 is listed before 1, so taking the last as listed would wrongly give f1. Position 4
  // is disabled and 5 is no second factor, which leaves f3.
  fields = [field(3), field(1), field(4, { enabled: false }), field(5, { multiFactorAuth: false })];
  expect(inject(RegistrationService).getTwoFactorAuthDetails()).toEqual({
    twoFactorAuthRequired: true,
    twoFactorAuthCustomFieldId: "f3",
    twoFactorAuthPlaceholder: "Field 3",
  });
  fields = [];
  expect(inject(RegistrationService).getTwoFactorAuthDetails()).toEqual({});
});

// u1 is the invited person and goes straight to the group. u2 has to join with the code first, and
// gets there only if that succeeds.
test.each([
  { who: undefined, says: /not_signed_in$/ },
  { who: "u1", opens: true },
  { who: "u2", joins: true, opens: true },
  { who: "u2", joins: true, fails: true, says: /add_to_group_failed$/ },
])("an invitation of u1 into a group, followed by $who", async ({ who, ...then }) => {
  provide(UserService, { signedIn: () => who !== undefined, getUserId: () => who });
  if (then.fails) confirmInvitation.mockRejectedValue(new Error("no"));
  else confirmInvitation.mockResolvedValue("g1");
  await inject(RegistrationService).confirmCodeForRegisteredUser("ABC123", "g1", "u1");

  // An empty list also proves that no call was made, for instance no joining for u1.
  expect(confirmInvitation.mock.calls).toEqual(then.joins ? [["ABC123"]] : []);
  expect(navigateToGroup.mock.calls).toEqual(then.opens ? [["g1"]] : []);
  expect(error.mock.calls.map(([, title]) => title)).toEqual(
    then.says ? [expect.stringMatching(then.says)] : [],
  );
});
