/*
 * Builds the sign-up guide for a made-up person and checks the texts and the QR address that end
 * up in it. Each test adjusts the tenant, the settings or the user and then calls linesFor, which
 * flattens the pdfmake content into a list of strings. The configuration object is shared and
 * changed in place, so it is put back after each test. Texts without an entry in the small tables
 * appear as their keys.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import { setTable } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { CustomFieldConfig, TenantProperties } from "@/base/tenant/tenant-properties";
import type { User } from "@/common/users/user";
import { deriveSmallProfile } from "@/common/users/user-wrapper";
import { BASE_CONFIG } from "@/config";
import { provide } from "@/registry";
import { signUpGuide } from "./sign-up-guide";

const { settings, features } = BASE_CONFIG;
/**
 * A copy, because the tests write into settings itself and afterEach needs the earlier values.
 */
const usual = { ...settings };
let tenant: Partial<TenantProperties>;

beforeEach(() => {
  tenant = {};
  setTable("en", {
    "signupinstructions.salutation": "Hello",
    "signupinstructions.header": "You are invited.",
    "signupinstructions.step_one": "Open--this:",
  });
  setTable("de", {
    "signupinstructions.salutation": "Hallo",
    "signupinstructions.header": "Du bist eingeladen.",
  });
  setTable("de_formally", { "signupinstructions.header": "Sie sind eingeladen." });
  provide(UserService, { hasRoleAdmin: () => true, signedIn: () => true });
  provide(TenantConfigurationService, {
    // Spreads tenant at the time of the call, so changes made inside a test still count.
    getTenantProperties: () => ({ appKey: "a", tenantKey: "t", ...tenant }),
  });
});
afterEach(() => {
  Object.assign(settings, usual);
  features.tenantKeyRequired = false;
});

/** Every text of the page, and what its QR code says, in their order. */
async function linesFor(changes: Partial<User> = {}): Promise<string[]> {
  const user = { id: "u1", firstname: "Ann", lastname: "Lee", language: "en", ...changes } as User;
  const userWrapper = { user, smallProfile: deriveSmallProfile(user) };
  const lines: string[] = [];
  // JSON.stringify serves only to walk the nested content in order; its result is dropped. Strings
  // count under "text" or "qr" or as array elements, whose names are indexes such as "0". The
  // replacer must return the value, or the walk would not go deeper.
  JSON.stringify(await signUpGuide({ userWrapper, code: "ABC123" }), (name, value) => {
    const isText = ["text", "qr"].includes(name) || /^\d+$/.test(name);
    if (isText && typeof value === "string") lines.push(value);
    return value;
  });
  return lines;
}

// The formal table holds only the header, so "Hallo" comes from the plain German one, and the
// formal greeting uses the full name.
test.each([
  { isFormal: false, language: "de", says: ["Du bist eingeladen.", "Hallo Ann,"] },
  { isFormal: true, language: "de", says: ["Sie sind eingeladen.", "Hallo Ann Lee,"] },
  { isFormal: false, language: "en", says: ["You are invited.", "Hello Ann,"] },
])("the page speaks $language, formally: $isFormal", async ({ isFormal, language, says }) => {
  tenant.addressUserFormally = isFormal;
  const lines = await linesFor({ language });
  expect(lines.slice(0, 2)).toEqual(says);
  // The two dashes become a line break. German has no entry for this step, so its cases expect the
  // English text.
  expect(lines).toContain("Open\nthis:");
});

const EMAIL = { emailExists: true, email: "ann@a.com" };
const PHONE = { mobilePhoneNumberExists: true, mobilePhoneNumber: "+4917" };

// The e-mail address wins over the phone number, and the name stands in when neither exists.
test.each([
  { known: { ...EMAIL, ...PHONE }, label: "SIGNUPINSTRUCTIONS.EMAIL_ADDRESS", value: "ann@a.com" },
  { known: PHONE, label: "SIGNUPINSTRUCTIONS.MOBILE_PHONE_NUMBER", value: "+4917" },
  { known: {}, label: "COMMON.LABEL.NAME", value: "Lee, Ann" },
])("who has $known signs in with $value", async ({ known, label, value }) => {
  const lines = await linesFor(known);
  const at = lines.indexOf(label);
  // Both labels come before both values, as in a table with a heading row. A missing label gives
  // -1 and an empty slice, so the test fails then too.
  expect(lines.slice(at, at + 4)).toEqual([
    label,
    "SIGNUPINSTRUCTIONS.APP_NAME",
    value,
    settings.appName,
  ]);
});

test("the QR code leads to the registration in the own company, and never into a trial version", async () => {
  const address = (host: string) =>
    `https://${host}/#/external/register?code=ABC123&tenantKey=${settings.serverTenantKey}`;
  expect(await linesFor()).toContain(address(settings.webappHostname));
  // With the beta host as the current one, the address has to name the production host instead.
  settings.webappHostname = settings.betaWebappHostname;
  expect(await linesFor()).toContain(address(settings.productionWebappHostname));
});

test("where people name their company first, the page tells how it is called", async () => {
  features.tenantKeyRequired = true;
  settings.serverTenantName = "lee-co";
  const lines = await linesFor();
  expect(lines).toContain("signupinstructions.step_three.part2 lee-co");
  expect(lines).toContain("COMMON.LABEL.TENANT_KEY");
});

test("the number by which the company knows the person stands there too", async () => {
  const field: Partial<CustomFieldConfig> = {
    customFieldId: "6",
    type: "text",
    names: { en: "Staff no." },
    enabled: true,
    mandatory: true,
    unique: true,
    refId: true,
  };
  tenant.tenantConfigProfileFieldResponseList = [field as CustomFieldConfig];
  // The value is found under "custom" plus the field id, here custom6. Without a value the label
  // is left out as well.
  expect(await linesFor({ custom6: "10007" })).toEqual(
    expect.arrayContaining(["STAFF NO.", "10007"]),
  );
  expect(await linesFor()).not.toContain("STAFF NO.");
});
