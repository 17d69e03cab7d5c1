/*
 * Drives the user group dialog through its public methods, with the services around it replaced.
 * Popups agree to everything and note what they were asked, so the tests can compare the order of
 * questions as well as what reaches the cache. The variable "present" plays the record on the
 * server, which may differ from the one the dialog was opened with.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { AppSystemService, type NamedProfileField } from "@/base/tenant/app-system.service";
import { UserDataService } from "@/common/users/user-data.service";
import type { UserGroup } from "@/common/users/user-group";
import { UserGroupCacheService } from "@/common/users/user-group-cache.service";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { UsagesOfUserGroupService } from "../usages-of-user-group.service";
import { AddOrEditUserGroupController } from "./add-or-edit-user-group.controller";

/** What the person was told and asked, in order. */
let asked: string[];
const closed = vi.fn();
/**
 * Gives the group an id as a server would, so that a test can tell the saved record from the
 * draft.
 */
const createUserGroup = vi.fn(async (group: object) => ({ ...group, id: "new" }) as UserGroup);
const updateUserGroup = vi.fn(async (group: UserGroup) => group);
const deleteUserGroup = vi.fn(async () => {});
const isInUse = vi.fn<() => Promise<boolean>>();
/** As the back end has them. */
let present: UserGroup;

beforeEach(() => {
  asked = [];
  vi.clearAllMocks();
  // Notes the last part of the dotted title and then says yes. A save or deletion that does not
  // happen was therefore stopped by the controller, not by the answer.
  const answer = (title: unknown) => {
    asked.push(String(title).split(".").at(-1)!);
    return Promise.resolve(true) as never;
  };
  provide(VlPopupService, { alert: answer, confirm: answer, confirmDelete: answer });
  provide(UserGroupCacheService, {
    createUserGroup,
    updateUserGroup,
    deleteUserGroup,
    // Reads the variable at the time of the call, so a test can set it after the dialog has been
    // opened.
    loadPresent: async () => present,
  });
  provide(UserDataService, { loadUserReach: async () => ["u1"] });
  provide(UsagesOfUserGroupService, { isInUse });
  const nothing = () => undefined;
  provide(NotificationFactory, {
    showWithSpinner: nothing,
    success: nothing,
    hide: nothing,
    // Errors land in the same list as the questions, which shows where in the sequence they came.
    unexpectedError: async () => void asked.push("error"),
  });
});

test("a group needs people and a name in each language, and one of everybody is no accident", async () => {
  const vm = new AddOrEditUserGroupController({}, closed);
  // This first attempt has a name but no people, and ends with "no_user_selected".
  vm.draft.title[vm.languages.current] = "Drivers";
  await vm.save();
  // An empty rule counts as people, so the next attempt gets past that check and fails on the
  // German name that is still missing.
  vm.setRule({});
  vm.languages.add("de");
  await vm.save();
  expect(createUserGroup).not.toHaveBeenCalled();

  vm.languages.remove("de");
  await vm.save();
  expect(asked).toEqual([
    "no_user_selected",
    "form_not_valid_in_this_language",
    "all_users_selected",
  ]);
  // The empty rule is saved as {} and is not turned into a missing one.
  expect(closed).toHaveBeenCalledWith(expect.objectContaining({ id: "new", userVisibility: {} }));
});

test("a rule on a profile field that was switched off can be seen and taken back", () => {
  const field = (customFieldId: string, enabled: boolean) =>
    ({ customFieldId, enabled, type: "multi-select" }) as NamedProfileField;
  // Field 2 is off but asked for by the stored rule, so it is listed; field 3 is off and not asked
  // for, so it is not.
  const fields = [field("1", true), field("2", false), field("3", false)];
  provide(AppSystemService, { getUserProfileCustomFields: () => fields });
  const userVisibility = { custom2: ["v1"] };
  const userGroup = { id: "ug1", title: { en: "Drivers" }, userVisibility };
  const vm = new AddOrEditUserGroupController({ userGroup }, closed);
  expect(vm.fields.map(({ customFieldId }) => customFieldId)).toEqual(["1", "2"]);
  // Choosing nothing removes the key altogether instead of leaving custom2 with an empty list.
  vm.choose(fields[1]!, []);
  expect(vm.draft.userVisibility).toEqual({});
});

test("what the editor does not show stays in the record, and the record as it is until it is saved", async () => {
  const userGroup = {
    id: "ug1",
    title: { en: "Drivers" },
    additionalUserIds: ["u1"],
    origin: "hr",
  };
  present = userGroup as UserGroup;
  const vm = new AddOrEditUserGroupController({ userGroup }, closed);
  // Filling in the missing description and the like must not count as a change.
  expect(vm.hasUnsavedChanges()).toBe(false);
  vm.draft.title.en = "All drivers";
  // Shows that the draft shares no title object with the record it was opened with.
  expect(userGroup.title.en).toBe("Drivers");
  expect(vm.hasUnsavedChanges()).toBe(true);
  await vm.save();
  expect(updateUserGroup).toHaveBeenCalledWith(
    expect.objectContaining({ id: "ug1", title: { en: "All drivers" }, origin: "hr" }),
  );
});

test("whom somebody else has added meanwhile stays, and no two rules become one for everybody", async () => {
  const userGroup = {
    id: "ug1",
    title: { en: "Drivers" },
    additionalUserIds: ["u1"],
    userVisibility: { custom1: ["day"], custom2: ["north"] },
  };
  const vm = new AddOrEditUserGroupController({ userGroup }, closed);
  // Meanwhile somebody else has added u2 and removed custom1 from the rule, while the person here
  // removes custom2. Merged key by key, both conditions would be gone and the rule {} would take
  // in everybody. So the rule is expected whole from the draft, and the added person from the
  // present record.
  present = {
    ...userGroup,
    additionalUserIds: ["u1", "u2"],
    userVisibility: { custom2: ["north"] },
  } as UserGroup;
  vm.draft.title.en = "Riders";
  vm.setRule({ custom1: ["day"] });
  await vm.save();
  expect(updateUserGroup).toHaveBeenCalledWith(
    expect.objectContaining({
      title: { en: "Riders" },
      additionalUserIds: ["u1", "u2"],
      userVisibility: { custom1: ["day"] },
    }),
  );
});

test("a group goes only when it is known that nothing uses it", async () => {
  const vm = new AddOrEditUserGroupController(
    { userGroup: { id: "ug1", title: { en: "Drivers" } } },
    closed,
  );
  // The three attempts use up these answers in turn: in use, no answer, and further down not in
  // use. Only the last may lead to a deletion.
  isInUse.mockResolvedValueOnce(true).mockRejectedValueOnce(new Error("no answer"));
  await vm.delete();
  await vm.delete();
  expect(deleteUserGroup).not.toHaveBeenCalled();
  isInUse.mockResolvedValueOnce(false);
  await vm.delete();
  expect(deleteUserGroup).toHaveBeenCalledWith("ug1");
  // The failed check shows an error and no question, and the confirmation comes only once the
  // check has said no.
  expect(asked).toEqual(["usage_found_cannot_be_deleted", "error", "delete_user_group"]);
  expect(closed).toHaveBeenCalledWith(expect.objectContaining({ id: "ug1" }));
});
