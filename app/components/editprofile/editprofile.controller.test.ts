/*
 * Tests the profile dialog through its controller, with the services around it replaced by small
 * objects that record what would reach the back end. The tests share a few variables: one collects
 * the calls in order, one names the call that is to fail, and others describe the company and the
 * person signed in. The replaced services read these at the time of a call, so a test can change
 * them between two saves. Each test opens a dialog on a record, edits its profile, and mostly
 * judges a save by the recorded calls, by what was sent and by whether the dialog closed.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { CustomFieldConfig, TenantProperties } from "@/base/tenant/tenant-properties";
import { VlPhoneNumberService } from "@/common/contact/vl-phone-number.service";
import * as pictures from "@/common/files/pick-picture";
import { UploadService } from "@/common/files/upload.service";
import { ProfileEditsService } from "@/common/users/profile-edits.service";
import type { User } from "@/common/users/user";
import { UserCacheService } from "@/common/users/user-cache.service";
import { type ProfileChanges, UserDataService } from "@/common/users/user-data.service";
import { UserSearchService } from "@/common/users/user-search.service";
import { deriveSmallProfile, type UserWrapper } from "@/common/users/user-wrapper";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { EditProfileController } from "./editprofile.controller";

/**
 * Ids of the two values that the field "Duties" offers below: the first makes people superiors,
 * the second has them listed in the directory.
 */
const LEADS = "34";
const WANTS_TO_BE_FOUND = "345";

/** What reached the back end, in order. */
let calls: string[];
/**
 * What the profile was last sent with, recorded even when that call then fails.
 */
let changes: ProfileChanges | undefined;
/**
 * The name of the one step that fails: "add role", "remove role", "profile", "upload" or "load".
 * Undefined lets them all succeed.
 */
let failing: string | undefined;
let tenant: Partial<TenantProperties>;
/**
 * Who is signed in. It has to be set before open, because a profile settles at its creation
 * whether this is the person himself and what may be edited.
 */
let viewer: { id: string; isAdmin: boolean };
const closed = vi.fn();
/** Who signs in with these addresses: the id of a person, or a failure. */
const owners: Record<string, string | number> = {
  "tom@corp.example": "u4",
  "odd@corp.example": 500,
};

/**
 * The name is noted before the failure, so an attempt that fails also appears in calls.
 */
const call = (name: string) => async () => {
  calls.push(name);
  if (failing === name) throw fail(500);
};
const fail = (status: number) => new RequestFailure(status, {}, {}, { method: "PUT", url: "" });

// The owners of addresses are not rebuilt here, so a test that adds one has to take it out again.
beforeEach(() => {
  calls = [];
  failing = undefined;
  closed.mockClear();
  viewer = { id: "u1", isAdmin: true };
  const value = (id: string) => ({ multiSelectAttributeId: id, names: { en: id }, position: 1 });
  const duties: Partial<CustomFieldConfig> = {
    customFieldId: "7",
    type: "multi-select",
    names: { en: "Duties" },
    enabled: true,
    multiSelectAttributes: [
      { ...value(LEADS), executeFunctionSetRoleSuperior: true },
      { ...value(WANTS_TO_BE_FOUND), executeFunctionEnableFlagCanBeFoundByAllUsers: true },
    ],
  };
  tenant = { tenantConfigProfileFieldResponseList: [duties as CustomFieldConfig] };
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({ appKey: "a", tenantKey: "t", ...tenant }),
    refreshTenantProperties: async () => ({ appKey: "a", tenantKey: "t" }),
  });
  provide(UserService, {
    signedIn: () => true,
    getUserId: () => viewer.id,
    hasRoleAdmin: () => viewer.isAdmin,
    hasRoleAdminOrSuperior: () => viewer.isAdmin,
  });
  // Whether a number is valid is not answered here. The tests leave the number alone, and an
  // unchanged value passes before its validity is looked at.
  provide(VlPhoneNumberService, {
    load: async () => {},
    getFormattedPhoneNumber: (text) => text || undefined,
  });
  provide(NotificationFactory, {
    error: vi.fn(),
    showWithSpinner: vi.fn(),
    hide: vi.fn(),
    interruptedBy: (ask) => ask(),
  });
  provide(UserDataService, {
    addRoleAppSuperior: call("add role"),
    removeRoleAppSuperior: call("remove role"),
  });
  provide(UploadService, {
    uploadImage: async () => {
      calls.push("upload");
      // A failed upload answers false and does not reject, unlike the role calls. Saving the
      // profile below does the same.
      return failing !== "upload";
    },
  });
  vi.spyOn(pictures, "pickSquarePicture").mockResolvedValue(new Blob(["picture"]));
});

async function open(record: Partial<User> = {}): Promise<EditProfileController> {
  const user = {
    id: "u3",
    firstname: "Anna",
    lastname: "Müller",
    email: "anna@corp.example",
    mobilePhoneNumber: "+491701234567",
    superior: false,
    state: "CONFIRMED",
    lastModified: 1,
    ...record,
  } as User;
  // All three ways to get the person return this one object. A test that alters its user after
  // opening therefore plays a colleague whose change shows up at the next load.
  const userWrapper: UserWrapper = { user, smallProfile: deriveSmallProfile(user) };
  provide(UserCacheService, {
    getCurrentUser: async () => userWrapper,
    refreshUser: async () => userWrapper,
    reloadUser: async () => {
      if (failing === "load") throw fail(0);
      return userWrapper;
    },
  });
  provide(UserSearchService, {
    findUserByEmailAddress: async (address) => {
      // A number is the status to fail with, a text the id of the owner. An address that is not in
      // the table gives 404, which means that it is free.
      const owner = owners[address] ?? 404;
      if (typeof owner === "number") throw fail(owner);
      return { user: { id: owner } } as UserWrapper;
    },
  });
  provide(ProfileEditsService, {
    updateUserProfile: async (_id, sent) => {
      calls.push("profile");
      changes = sent;
      return failing !== "profile";
    },
  });
  const dialog = new EditProfileController({ userId: user.id }, closed);
  // The profile appears some time after the dialog is made, so the tests may touch it only after
  // this wait.
  await vi.waitFor(() => expect(dialog.profile).toBeDefined());
  return dialog;
}

test("a value that makes people superiors changes their role before their profile", async () => {
  const member = await open();
  member.profile!.profileFields[0]!.pick(`${WANTS_TO_BE_FOUND},${LEADS}`);
  failing = "add role";
  await member.save();
  // The failed role change ends the save: the profile is not sent, and the dialog stays open for
  // the second attempt.
  expect(calls).toEqual(["add role"]);
  expect(closed).not.toHaveBeenCalled();

  failing = undefined;
  calls = [];
  await member.save();
  // This person starts with the value and the role, so choosing only the other value withdraws
  // both.
  const superior = await open({ superior: true, custom7: LEADS });
  superior.profile!.profileFields[0]!.pick(WANTS_TO_BE_FOUND);
  await superior.save();
  expect(calls).toEqual(["add role", "profile", "remove role", "profile"]);
  expect(closed).toHaveBeenCalledTimes(2);

  // Whoever is no administrator sends the same choice without a call for the role.
  calls = [];
  viewer = { id: "u3", isAdmin: false };
  const oneself = await open();
  oneself.profile!.profileFields[0]!.pick(LEADS);
  await oneself.save();
  expect(calls).toEqual(["profile"]);
});

test("a role that an administrator has given or withdrawn stays so, whatever else is edited", async () => {
  const given = await open();
  // The role changes on the record after the dialog was opened. The value that makes superiors is
  // chosen neither before nor after, so the save has no reason to touch the role.
  given.profile!.userWrapper.user.superior = true;
  given.profile!.profileFields[0]!.pick(WANTS_TO_BE_FOUND);
  await given.save();
  const withdrawn = await open({ superior: true, custom7: LEADS });
  withdrawn.profile!.userWrapper.user.superior = false;
  // The value that makes superiors was there and stays, so the withdrawn role is not given again.
  withdrawn.profile!.profileFields[0]!.pick(`${LEADS},${WANTS_TO_BE_FOUND}`);
  await withdrawn.save();
  expect(calls).toEqual(["profile", "profile"]);
});

// The first address belongs to u4 while u3 is edited, and the lookup of the second fails with 500.
// The third is refused for its form. The empty one is refused because a confirmed person who had
// an address needs one.
test.each([
  { address: "tom@corp.example", error: "taken" },
  { address: "odd@corp.example", error: "failed" },
  { address: "odd", error: "invalid" },
  { address: "", error: "required" },
])("the address $address is $error; the old one is fine again", async ({ address, error }) => {
  const dialog = await open();
  const { email } = dialog.profile!;
  email.field.type(address);
  await dialog.save();
  expect(email.field.shownError).toBe(error);
  expect(calls).toEqual([]);

  // The initial address passes the rules without a lookup, whatever was refused before it.
  email.field.type("anna@corp.example");
  email.field.leave();
  expect(dialog.isBlocked).toBe(false);
  await dialog.save();
  expect(calls).toEqual(["profile"]);
  expect(changes).toMatchObject({ email: "anna@corp.example", mobilePhoneNumber: "+491701234567" });
});

test("an address is asked about again when nobody knew before, without the blanks around it", async () => {
  const { email } = (await open()).profile!;
  const errorOf = async (typed: string) => {
    email.field.type(typed);
    email.field.leave();
    await email.checked();
    return email.field.error;
  };
  owners["ann@corp.example"] = 500;
  expect(await errorOf("ann@corp.example")).toBe("failed");
  // From here on the address is free, but the field still has the earlier failure on record for
  // it.
  delete owners["ann@corp.example"];
  expect(await errorOf("ann@corp")).toBe("invalid");
  // The blank is cut off before the rules run, so this is the same text that failed above. A value
  // whose check failed may be asked about again, and this time the answer is 404.
  expect(await errorOf("ann@corp.example ")).toBeUndefined();
  expect(email.field.value).toBe("ann@corp.example");
});

test("a new picture is only in the dialog until it is uploaded, and stays there when that fails", async () => {
  const dialog = await open();
  const before = dialog.imageUrl;
  expect(dialog.hasUnsavedChanges()).toBe(false);
  await dialog.changePicture();
  expect(dialog.hasUnsavedChanges()).toBe(true);
  expect(dialog.imageUrl).not.toBe(before);

  failing = "upload";
  await dialog.save();
  expect(closed).not.toHaveBeenCalled();
  expect(dialog.hasUnsavedChanges()).toBe(true);
  failing = undefined;
  calls = [];
  await dialog.save();
  // The second save starts from the beginning: the profile goes out before the picture and once
  // more after it.
  expect(calls).toEqual(["profile", "upload", "profile"]);
  expect(closed).toHaveBeenCalled();
});

test("a name is asked for only of who may change it", async () => {
  const dialog = await open();
  // One letter is below the minimum of two, which applies because an administrator may change
  // names.
  dialog.profile!.lastname.type("M");
  await dialog.save();
  expect(calls).toEqual([]);

  // Now people may not change their own names, so the missing ones in the next two records do not
  // hold up the save.
  tenant.userChangeNameProtection = ["ADMIN"];
  viewer = { id: "u3", isAdmin: false };
  await (await open({ lastname: undefined })).save();
  // The alias is put together from the names there are, here just the first one.
  expect(changes).toMatchObject({ firstname: "Anna", alias: "Anna" });
  await (await open({ firstname: undefined, lastname: undefined, alias: "Reception" })).save();
  // With neither name the alias on the record is kept, since nothing else would name this person.
  expect(changes).toMatchObject({ firstname: "", lastname: "", alias: "Reception" });
});

test("who chooses a value for people who want to be found is listed, and stays so", async () => {
  const { profile } = await open({ notSearchable: true });
  expect(profile!.mayChangeListing).toBe(true);
  const [duties] = profile!.profileFields;
  duties!.pick(LEADS);
  expect(profile!.isListed).toBe(false);
  duties!.pick(WANTS_TO_BE_FOUND);
  // Taking the value away leaves the listing switched on.
  duties!.pick("");
  expect(profile!.isListed).toBe(true);
});

test("what somebody had typed is laid over the profile as it is by then", async () => {
  const { profile: interrupted } = await open();
  interrupted!.firstname.type("Ann");
  interrupted!.profileFields[0]!.pick(WANTS_TO_BE_FOUND);
  const written = interrupted!.takeChanges();

  // By now the record has another last name. Only the first name and the choice were taken along,
  // so the new last name must come through.
  const { profile } = await open({ lastname: "Meier" });
  profile!.giveBack(written);
  expect(profile!.changes).toMatchObject({
    firstname: "Ann",
    lastname: "Meier",
    customFields: { custom7: WANTS_TO_BE_FOUND },
  });
  profile!.reset();
  expect([profile!.hasChanges, profile!.changes.firstname]).toEqual([false, "Anna"]);
});

test("whoever would replace what a colleague has written meanwhile is asked, and not about choices", async () => {
  // The first question is answered with no, every later one with yes.
  const confirm = vi.fn().mockResolvedValueOnce(false).mockResolvedValue(true);
  provide(VlPopupService, { confirm });
  const dialog = await open({ custom7: LEADS });
  const { userWrapper, profileFields, lastname, firstname } = dialog.profile!;
  // Three kinds of difference that call for no question: a choice changed on both sides, a last
  // name changed only here, and a first name changed only on the record.
  profileFields[0]!.pick("");
  lastname.type("Meier");
  Object.assign(userWrapper.user, { custom7: WANTS_TO_BE_FOUND, firstname: "Ann" });
  // Makes the save fail at its last step, so the dialog stays open with its changes for the second
  // half of the test.
  failing = "profile";
  await dialog.save();
  expect(confirm).not.toHaveBeenCalled();

  failing = undefined;
  calls = [];
  // Now the first name differs on both sides, "Annette" here and "Ann" on the record, which does
  // call for a question.
  firstname.type("Annette");
  await dialog.save();
  // The refusal stops the save before anything is sent.
  expect([confirm.mock.calls.length, calls]).toEqual([1, []]);
  await dialog.save();
  expect(changes).toMatchObject({ firstname: "Annette", lastname: "Meier" });
  expect(closed).toHaveBeenCalledOnce();
});

test("whoever edits somebody who is deleted meanwhile hears so, and is not asked whose text counts", async () => {
  const [gone, confirm] = [vi.fn(), vi.fn()];
  Object.assign(inject(NotificationFactory), { gone });
  provide(VlPopupService, { confirm });
  const dialog = await open();
  const { userWrapper, firstname } = dialog.profile!;
  firstname.type("Annette");
  // The first name changes along with the state. For a person who still exists this would raise
  // the question about whose text counts.
  Object.assign(userWrapper.user, { state: "DELETED", firstname: "" });
  // The small profile is derived from the user and does not follow a change of it, so it is made
  // anew.
  userWrapper.smallProfile = deriveSmallProfile(userWrapper.user);
  await dialog.save();
  expect([gone.mock.calls.length, confirm.mock.calls.length, calls]).toEqual([1, 0, []]);
  expect(dialog.hasUnsavedChanges()).toBe(true);
});

test("while the present record can't be had, nothing is saved over what others may have changed", async () => {
  const dialog = await open();
  dialog.profile!.firstname.type("Annette");
  // Set only after opening, as it is the load within the save that has to fail.
  failing = "load";
  await dialog.save();
  expect(calls).toEqual([]);
  expect(dialog.hasUnsavedChanges()).toBe(true);
  failing = undefined;
  await dialog.save();
  // The typed name has outlived the failed attempt and is sent once the record can be read.
  expect(calls).toEqual(["profile"]);
});
