/*
 * Checks what the profile dialog sends, what it insists on and how it reads a conflict. The tenant
 * has three extra fields with different rules, and the services are fakes that record their calls.
 * Each dialog is opened with names that pass, so a test changes only what it is about.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { RequestFailure } from "@/base/requests/http-client";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { CustomFieldConfig, TenantProperties } from "@/base/tenant/tenant-properties";
import { UploadService } from "@/common/files/upload.service";
import { RegistrationDataService } from "@/common/registration/registration-data.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { RegisterFinishProfileController } from "./register-finish-profile.controller";

/**
 * The last entry is no field of the dialog: it shows that the whole record goes back, and not only
 * what was edited.
 */
const REGISTRATION = {
  id: "r1",
  username: "ann@corp.example",
  emailExists: true,
  mobilePhoneNumberExists: false,
  custom2: "Baker",
  custom6: "10007",
  unknownToTheApp: "kept",
};

const updateRegistration = vi.fn<RegistrationDataService["updateRegistration"]>();
const uploadImage = vi.fn<UploadService["uploadImage"]>();
const showRegisterFinishPassword = vi.fn(async () => null);
const error = vi.fn(async (_body: unknown, _title: unknown) => undefined);
const closed = vi.fn();
let tenant: Partial<TenantProperties>;

beforeEach(() => {
  vi.clearAllMocks();
  updateRegistration.mockResolvedValue({});
  uploadImage.mockResolvedValue(true);
  // Answers with the requested address as its body, so the text of an uploaded picture tells which
  // address it was fetched from.
  vi.spyOn(window, "fetch").mockImplementation(async (address) => new Response(String(address)));
  const field = (id: string, changes: Partial<CustomFieldConfig> = {}) =>
    ({
      customFieldId: id,
      type: "text",
      names: { en: id },
      position: Number(id),
      enabled: true,
      ...changes,
    }) as CustomFieldConfig;
  // Field 7 is mandatory but kept for administrators, so its missing value must not stop a member.
  // In the dialog, field 2 has the index 0 and field 6 the index 1.
  tenant = {
    tenantConfigProfileFieldResponseList: [
      field("2", { mandatory: true }),
      field("6", { unique: true }),
      field("7", { mandatory: true, writeProtection: ["ADMIN"] }),
    ],
  };
  provide(TenantConfigurationService, {
    // Put together at each call, so a change to tenant counts for dialogs opened after it.
    getTenantProperties: () => ({ appKey: "a", tenantKey: "t", ...tenant }),
  });
  provide(RegistrationDataService, { updateRegistration, imageUpload: (id) => `/${id}/image` });
  provide(UploadService, { uploadImage });
  provide(VlModalService, { showRegisterFinishPassword });
  provide(NotificationFactory, { error, showWithSpinner: vi.fn(), hide: vi.fn() });
});

function open(firstname = "Ann", lastname = "Lee"): RegisterFinishProfileController {
  const dialog = new RegisterFinishProfileController({ registrationDetails: REGISTRATION }, closed);
  dialog.firstname.type(firstname);
  dialog.lastname.type(lastname);
  return dialog;
}

test("the record goes back with the names and changed values, the shown picture after it", async () => {
  // The spaces must be gone from both the first name and the alias.
  const dialog = open(" Ann ");
  dialog.profileFields[0]!.field.type("Master baker");
  const { imageUrl } = dialog;
  dialog.shuffleImage();
  expect(dialog.imageUrl).not.toBe(imageUrl);
  // An upload that answers false must not stop the way to the password.
  uploadImage.mockResolvedValue(false);
  await dialog.save();

  // custom6 was not touched and goes back as it came, while custom2 carries the new value.
  expect(updateRegistration).toHaveBeenCalledWith("r1", {
    ...REGISTRATION,
    firstname: "Ann",
    lastname: "Lee",
    alias: "Lee, Ann",
    custom2: "Master baker",
  });
  // The body equals the address shown last, so the shuffled picture was sent and not the first
  // one.
  const [url, picture] = uploadImage.mock.calls[0]!;
  expect([url, await picture.text()]).toEqual(["/r1/image", dialog.imageUrl]);
  expect(closed).toHaveBeenCalled();
  expect(showRegisterFinishPassword).toHaveBeenCalledWith(
    expect.objectContaining({ registrationId: "r1" }),
  );
});

test("names and mandatory fields are asked for only of who may fill them in", async () => {
  // An empty first name and a last name of one letter: either is enough to stop the save.
  await open("", "L").save();
  const incomplete = open();
  // A mandatory field that holds only a space counts as empty.
  incomplete.profileFields[0]!.field.type(" ");
  await incomplete.save();
  expect(updateRegistration).not.toHaveBeenCalled();

  // Set before the dialog is opened, since the controller reads the tenant's properties when it is
  // made.
  tenant.userChangeNameProtection = ["ADMIN"];
  const dialog = open("", "");
  expect(dialog.mayEditNames).toBe(false);
  await dialog.save();
  // The two incomplete dialogs sent nothing, so this one call belongs to the member who may not
  // edit names.
  expect(updateRegistration).toHaveBeenCalledTimes(1);
});

// The same status 409 has two meanings: with the id of a field its value is taken, without one the
// registration is already complete. Only the second brings a notice.
test.each([
  { reason: { customFieldId: "6" }, isTaken: true },
  { reason: {}, isTaken: false, title: /already_completed_error$/ },
])("a profile that is refused for $reason keeps the dialog", async ({ reason, isTaken, title }) => {
  updateRegistration.mockRejectedValue(
    new RequestFailure(409, { status: { details: reason } }, {}, { method: "PUT", url: "" }),
  );
  const dialog = open();
  const number = dialog.profileFields[1]!;
  await dialog.save();
  expect(number.field.shownError === "taken").toBe(isTaken);
  // Another value lifts the mark, so the member can save again.
  number.pick("10008");
  expect(number.field.error).toBeUndefined();
  expect(error.mock.calls.map(([, text]) => text)).toEqual(
    title ? [expect.stringMatching(title)] : [],
  );
  // A refused record must not be followed by its picture.
  expect(uploadImage).not.toHaveBeenCalled();
  expect(closed).not.toHaveBeenCalled();
});
