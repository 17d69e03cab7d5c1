/*
 * Tests the dialog for profile fields together with the real edited field, while the back end, the
 * other dialogs, the popups and the notifications are replaced by mocks. The variable present
 * plays the state of the back end: the mocks read it when they are called, so a test can change it
 * after opening the dialog and thus act as a second administrator. What is sent is read from the
 * last call of create or update, and what the dialog closes with from closed.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { RequestFailure } from "@/base/requests/http-client";
import { AppSystemService } from "@/base/tenant/app-system.service";
import type { CustomFieldConfig, EditedProfileField } from "@/base/tenant/tenant-properties";
import { UserGroupCacheService } from "@/common/users/user-group-cache.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { AddOrEditUserProfileCustomFieldController } from "./add-or-edit-user-profile-custom-field.controller";

type Answer = Promise<CustomFieldConfig[]>;

/** As the back end has them. */
let present: CustomFieldConfig[];
const create = vi.fn(async (_field: EditedProfileField): Answer => present);
const update = vi.fn(async (_field: EditedProfileField): Answer => present);
const showAddOrEditMultiSelectAttribute = vi.fn();
const remove = vi.fn(async (): Answer => []);
const loadUserGroups = vi.fn();
const alert = vi.fn();
const error = vi.fn(async (_body: unknown, _title: unknown) => {});
const closed = vi.fn();

/**
 * The id doubles as the English name, which makes the expected lists easy to read.
 */
const value = (id: string, position: number) => ({
  multiSelectAttributeId: id,
  names: { en: id },
  position,
});
/**
 * A function, so each use gets a fresh object and no test can alter the field of another.
 */
const duties = (): CustomFieldConfig => ({
  customFieldId: "7",
  names: { en: "Duties", de: "Aufgaben" },
  position: 1,
  type: "multi-select",
  enabled: true,
  mandatory: false,
  // As the back end answers them, in any order.
  multiSelectAttributes: [value("b", 2), value("a", 1), value("c", 3)],
});

beforeEach(() => {
  // This forgets the recorded calls but keeps the implementations given above.
  vi.clearAllMocks();
  present = [duties()];
  // Only Drivers selects its people by a field, the one with id 8. Others has no userVisibility at
  // all, which the search for usages has to cope with.
  loadUserGroups.mockResolvedValue([
    { id: "Drivers", userGroupDisplayName: "Drivers", userVisibility: { custom8: ["a"] } },
    { id: "Others", userGroupDisplayName: "Others" },
  ]);
  // Reads present on each call, so it reflects what a test has put there before opening the
  // dialog.
  const named = () => present.map((field) => ({ ...field, customFieldConfigDisplayName: "" }));
  provide(AppSystemService, {
    getUserProfileCustomFields: named,
    refreshUserProfileCustomFields: async () => present,
    createUserProfileCustomField: create,
    updateUserProfileCustomField: update,
    deleteUserProfileCustomField: remove,
  });
  // Every question is answered with yes, so a save that does not happen was stopped by a check and
  // not by the popup.
  const yes = () => Promise.resolve(true) as never;
  provide(VlPopupService, { alert: alert as never, confirm: yes, confirmDelete: yes });
  provide(VlModalService, { showAddOrEditMultiSelectAttribute });
  provide(NotificationFactory, {
    error,
    showWithSpinner: () => {},
    success: () => {},
    hide: () => {},
  });
  provide(UserGroupCacheService, { loadUserGroupsForAdminRealm: loadUserGroups as never });
});

const open = (customField?: CustomFieldConfig) =>
  new AddOrEditUserProfileCustomFieldController({ customField }, closed);

test("what was set for another type is left out of a new field", async () => {
  const vm = open();
  vm.draft.names = { en: "Hired on" };
  vm.draft.unique = vm.draft.refId = true;
  // This also makes the field mandatory, which stays so after the type has changed and is expected
  // in the sent field below.
  vm.setSecondFactor(true);
  vm.draft.type = "multi-select";
  await vm.save();
  // A multi-select field without values is not saved.
  expect(create).not.toHaveBeenCalled();
  vm.edited.addValue({ names: { en: "Yes" }, position: 0 });
  vm.draft.type = "date";
  vm.draft.emoji = "🎂";
  await vm.save();
  const sent = create.mock.lastCall![0];
  expect(sent).toMatchObject({ type: "date", emoji: "🎂", mandatory: true });
  // The settings have to be absent, not merely false or empty.
  for (const name of ["unique", "refId", "multiFactorAuth", "multiSelectAttributes"]) {
    expect(sent).not.toHaveProperty(name);
  }
});

test.each(["refId", "multiFactorAuth"] as const)("one field alone has %s", async (setting) => {
  // Another field that already has the setting. It is a text field, the one type that can have it.
  const number = { ...duties(), type: "text", customFieldId: "6", [setting]: true } as const;
  present.push(number);
  const vm = open();
  vm.draft.names = { en: "Badge" };
  vm.draft[setting] = true;
  await vm.save();
  expect(create).not.toHaveBeenCalled();
  // The field that owns the setting does not count as its own rival, so it can still be saved.
  const own = open(number);
  own.draft.names.en = "Number";
  await own.save();
  expect(update).toHaveBeenCalled();

  present = [];
  // From here on the new field is among the present ones, as it is after a real save. The dialog
  // must go on comparing with the fields it saw on opening, or it would find its own setting
  // taken.
  create.mockImplementationOnce(async () => (present = [number]));
  const first = open();
  first.draft.names = { en: "Number" };
  first.draft[setting] = true;
  await first.save();
  expect(create).toHaveBeenCalledTimes(1);
  expect([first.isRefIdTaken, first.isSecondFactorTaken]).toEqual([false, false]);
});

test("two administrators in one field lose no value, and nobody gets to see more than either meant", async () => {
  const vm = open(present[0]);
  // Sorting the values and filling in missing settings on opening must not count as a change.
  expect(vm.hasUnsavedChanges()).toBe(false);
  // The values come sorted by position, so these are a and b although the back end lists b first.
  const [a, b] = vm.edited.values;
  showAddOrEditMultiSelectAttribute.mockResolvedValueOnce("multi-select-attribute-deleted");
  await vm.editValue(b);
  showAddOrEditMultiSelectAttribute.mockResolvedValueOnce({
    before: { names: { en: "a" } },
    after: { names: { en: "A!" } },
  });
  await vm.editValue(a);
  showAddOrEditMultiSelectAttribute.mockResolvedValueOnce({
    before: {},
    after: { names: { en: "new" }, position: 0 },
  });
  // Without a value the dialog is opened for a new one.
  await vm.editValue();
  vm.draft.readProtection = ["ADMIN"];

  // Meanwhile somebody else has changed the German name, restricted who may read the field and
  // added a value.
  present = [
    {
      ...duties(),
      names: { en: "Duties", de: "Pflichten" },
      readProtection: ["SUPERIOR"],
      multiSelectAttributes: [...duties().multiSelectAttributes!, value("theirs", 4)],
    },
  ];
  await vm.save();
  const { multiSelectAttributes, ...sent } = update.mock.lastCall![0];
  // The German name of the other one survives, as it was not touched here. Both have changed the
  // protection, and the one set here replaces the other instead of being joined with it.
  expect(sent).toMatchObject({ names: { de: "Pflichten" }, readProtection: ["ADMIN"] });
  // Of a, b, c and theirs, b is gone and a is renamed. The value added here goes to the end, and
  // the positions run from 1 to 4 without a gap.
  expect(multiSelectAttributes!.map(({ names, position }) => [names.en, position])).toEqual([
    ["A!", 1],
    ["c", 2],
    ["theirs", 3],
    ["new", 4],
  ]);
});

test("a value whose picture was taken out is saved without one", async () => {
  const imageUrls = { en: "a.png" };
  const pictured = { ...duties(), multiSelectAttributes: [{ ...value("a", 1), imageUrls }] };
  present = [pictured];
  const vm = open(pictured);
  // The picture is there before and missing after, which has to be understood as a removal.
  showAddOrEditMultiSelectAttribute.mockResolvedValueOnce({ before: { imageUrls }, after: {} });
  await vm.editValue(vm.edited.values[0]);
  await vm.save();
  expect(update.mock.lastCall![0].multiSelectAttributes).toEqual([value("a", 1)]);
});

test.each([
  { status: 409, says: "cannot_be_made_unique" },
  {
    status: 422,
    data: { status: { details: { userGroupIds: ["Drivers"] } } },
    says: "saving_not_possible_removed_selection_still_used",
  },
])("a refusal with $status says $says, and the dialog stays", async ({ status, data, says }) => {
  const text = { ...duties(), type: "text" as const };
  const vm = open(text);
  // A conflict is explained by uniqueness only if the field was not unique before, as is the case
  // here.
  vm.draft.unique = true;
  const request = { method: "PUT", url: "" } as const;
  update.mockRejectedValueOnce(new RequestFailure(status, data, {}, request));
  await vm.save();
  // The second argument is the title of the notification.
  expect(String(error.mock.lastCall![1])).toContain(says);
  expect(closed).not.toHaveBeenCalled();
});

test("whoever has opened the dialog hears that the field is gone", async () => {
  // Field 7 is used by no group, so the deletion goes ahead.
  await open(present[0]).delete();
  expect(closed).toHaveBeenCalledExactlyOnceWith("deleted");
});

test("a field by which a user group selects its people stays, and so it does while nobody can say", async () => {
  // With id 8 the key becomes custom8, by which Drivers selects its people.
  const field = { ...duties(), customFieldId: "8" };
  await open(field).delete();
  expect(String(alert.mock.lastCall![0])).toContain("usage_found");
  // If the groups cannot be loaded, the usages are unknown, and that must not be taken for no
  // usage.
  loadUserGroups.mockRejectedValueOnce(new Error());
  await open(field).delete();
  expect(remove).not.toHaveBeenCalled();
});
