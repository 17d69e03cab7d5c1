/*
 * Drives the invitation dialog's controller without a view: fields are typed into, `done` is
 * called, and the mocks show what was sent and whether the dialog closed. `status` decides how the
 * search for an existing member ends, and `tenant` which settings the company has. The controller
 * reads those settings while it is constructed, so a test has to change them before that.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { effectScope } from "vue";
import { RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { CustomFieldConfig, TenantProperties } from "@/base/tenant/tenant-properties";
import { VlPhoneNumberService } from "@/common/contact/vl-phone-number.service";
import { UserSearchService } from "@/common/users/user-search.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { inject, provide } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { AppInvitationService, type Invited } from "./app-invitation.service";
import { InviteeEditDetailsController } from "./invitee-edit-details.controller";
import type { Invitee } from "./registration-data.service";

const INVITED = { id: "u99", code: "ABC123" };
const closed = vi.fn();
/**
 * Answers as a successful invitation does, unless a test queues another answer for one call.
 */
const invite = vi.fn(async (_invitee: Invitee): Promise<Invited | undefined> => INVITED);
const confirm = vi.fn();
/** What the back end says of the address or number. */
let status: number;
let tenant: Partial<TenantProperties>;

beforeEach(async () => {
  // Forgets the calls but leaves the implementation of `invite` in place.
  vi.clearAllMocks();
  confirm.mockResolvedValue(true);
  provide(AppInvitationService, { invite });
  // By default nobody has the address or number, so it is free to be invited.
  status = 404;
  tenant = { smsInvitationEnabled: true };
  // Who is found doesn't matter, only that the search succeeds. Any status but 200 makes it fail
  // with that status.
  const find = async () => {
    if (status === 200) return {} as UserWrapper;
    throw new RequestFailure(status, undefined, {}, { method: "GET", url: "" });
  };
  provide(UserSearchService, { findUserByEmailAddress: find, findUserByMobilePhoneNumber: find });
  provide(VlPopupService, { confirm });
  provide(UserService, {
    signedIn: () => true,
    hasRoleAdmin: () => true,
    hasRoleAdminOrSuperior: () => true,
  });
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({ appKey: "a", tenantKey: "t", ...tenant }),
  });
  // The rows with a phone number need this, because their numbers are to be read as soon as they
  // are typed.
  await inject(VlPhoneNumberService).load();
});

async function fillIn({ login = "", firstname = "", lastname = "Lee" }) {
  const vm = new InviteeEditDetailsController({}, closed);
  vm.loginName.type(login);
  vm.firstname.type(firstname);
  vm.lastname.type(lastname);
  await vm.done();
  return vm;
}

// `asks` counts the confirmations, and only an invitation without address and number needs one.
// "Li" also shows that two letters are enough for a last name.
test.each([
  {
    given: { login: "ann@a.com", firstname: "Ann" },
    sent: { email: "ann@a.com", mobilePhoneNumber: undefined, alias: "Lee, Ann" },
  },
  {
    given: { login: "+49 170 1234567", lastname: "Li" },
    sent: { email: undefined, mobilePhoneNumber: "+491701234567", alias: "Li" },
  },
  { given: {}, asks: 1, sent: { email: undefined, mobilePhoneNumber: undefined } },
])("$given is invited as $sent", async ({ given, asks = 0, sent }) => {
  await fillIn(given);
  expect(invite).toHaveBeenCalledWith(expect.objectContaining(sent));
  expect(closed).toHaveBeenCalledWith(INVITED);
  expect(confirm).toHaveBeenCalledTimes(asks);
});

// Status 200 means that the person was found, and 500 that the search told nothing; both must stop
// the invitation. With one letter the last name is at fault, so the login name shows no error.
test.each([
  { name: "a member", given: { login: "ann@a.com" }, status: 200, error: "alreadyExists" },
  { name: "nobody knows whom", given: { login: "ann@a.com" }, status: 500, error: "checkFailed" },
  { name: "half an address", given: { login: "ann@" }, error: "invalid" },
  {
    name: "a number for e-mails",
    given: { login: "+49 170 1234567" },
    noSms: true,
    error: "invalid",
  },
  { name: "one letter", given: { lastname: "L" }, error: undefined },
])("$name cannot be invited", async ({ given, error, noSms, ...answer }) => {
  status = answer.status ?? 404;
  tenant.smsInvitationEnabled = !noSms;
  const vm = await fillIn(given);
  expect(invite).not.toHaveBeenCalled();
  expect(vm.loginName.shownError).toBe(error);
});

// The same controller is sent three times without typing anew: first the confirmation is declined,
// then the invitation fails, and the third time both succeed and the dialog closes once.
test("what was typed stays when the inviting person hesitates, or the back end refuses", async () => {
  confirm.mockResolvedValueOnce(false);
  const vm = await fillIn({});
  expect(invite).not.toHaveBeenCalled();
  invite.mockResolvedValueOnce(undefined);
  await vm.done();
  expect(closed).not.toHaveBeenCalled();
  await vm.done();
  expect(closed).toHaveBeenCalledTimes(1);
});

test("some values make people superiors, and have them listed", async () => {
  tenant.userNotSearchable = true;
  // One value makes a superior and the other lifts the company's `userNotSearchable`, so choosing
  // both shows each effect in one request.
  const duties: Partial<CustomFieldConfig> = {
    customFieldId: "7",
    type: "multi-select",
    enabled: true,
    names: {},
    multiSelectAttributes: [
      { multiSelectAttributeId: "1", names: {}, position: 1, executeFunctionSetRoleSuperior: true },
      {
        multiSelectAttributeId: "2",
        names: {},
        position: 2,
        executeFunctionEnableFlagCanBeFoundByAllUsers: true,
      },
    ],
  };
  tenant.tenantConfigProfileFieldResponseList = [duties as CustomFieldConfig];
  const vm = new InviteeEditDetailsController({}, closed);
  vm.lastname.type("Lee");
  // Sent before anything is chosen, for comparison. The controller can be used again, as `closed`
  // is only a mock.
  await vm.done();
  vm.profileFields[0]!.pick("1,2");
  await vm.done();
  const [[plain], [chosen]] = invite.mock.calls as [[Invitee], [Invitee]];
  expect(plain).toMatchObject({ notSearchable: true, superior: undefined });
  expect(chosen).toMatchObject({ notSearchable: false, superior: true, custom7: "1,2" });
});

test("whoever is interrupted finds what was typed when the dialog opens again", () => {
  const open = () => {
    // Stopping the scope stands in for the dialog being taken down, which is when what was typed
    // has to be kept.
    const scope = effectScope();
    const vm = scope.run(() => new InviteeEditDetailsController({}, closed))!;
    return { vm, close: () => scope.stop() };
  };
  const { vm, close } = open();
  vm.loginName.type("ann@a.com");
  vm.lastname.type("Lee");
  vm.language = "pl";
  close();
  const again = open();
  const { loginName, lastname, language } = again.vm;
  expect([loginName.value, lastname.value, language]).toEqual(["ann@a.com", "Lee", "pl"]);
  // Once dropped, the texts must not come back, so the third dialog opens without changes.
  again.vm.kept.drop();
  again.close();
  expect(open().vm.hasUnsavedChanges()).toBe(false);
});
