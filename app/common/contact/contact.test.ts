/*
 * Checks the rules for addresses and phone numbers, first in the services and then as form fields
 * use them. The fake tenant and user read `emailWhitelistRegex` and `role` on each call, so a test
 * can change either halfway through. Phone numbers are recognised only after `load`.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { BASE_CONFIG } from "@/config";
import { inject, provide } from "@/registry";
import { email, emailInWhitelist, emailOrMobileNumber, emailOrPhoneNumber } from "./contact-rules";
import { VlEmailService } from "./vl-email.service";
import { regionOf, VlPhoneNumberService } from "./vl-phone-number.service";

let emailWhitelistRegex: string | undefined;
let role: "member" | "superior" | "administrator";

beforeEach(() => {
  emailWhitelistRegex = undefined;
  role = "member";
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({ appKey: "a", tenantKey: "t", emailWhitelistRegex }),
  });
  provide(UserService, {
    hasRoleAdmin: () => role === "administrator",
    hasRoleAdminOrSuperior: () => role === "superior" || role === "administrator",
  });
  // The region comes from here: with "de-DE", the number 0170 1234567 becomes +49 170 1234567.
  vi.spyOn(navigator, "language", "get").mockReturnValue("de-DE");
});

// A dot after the @ counts only with something on both sides: "a@.b" and "a@b." fail, while
// "a@.b.c" passes by its second dot.
test.each([
  ["a@b.c", true],
  ["a@.b.c", true],
  ["a@b", false],
  ["a@.b", false],
  ["a@b.", false],
  ["a@b@c.d", false],
  [" a@b.c", false],
  ["", false],
])("%j is an e-mail address: %s", (text, isValid) => {
  expect(inject(VlEmailService).isValidEmailAddress(text)).toBe(isValid);
});

test("the whitelist of a company holds for it alone", () => {
  const emails = inject(VlEmailService);
  const [exempt] = BASE_CONFIG.settings.emailWhitelistExemptDomains;
  expect(emails.isEmailAddressInWhitelist("ann@other.example")).toBe(true);
  emailWhitelistRegex = "@corp\\.example$";
  expect(emails.isEmailAddressInWhitelist("ann@CORP.example")).toBe(true);
  expect(emails.isEmailAddressInWhitelist("ann@other.example")).toBe(false);
  // An exempt domain passes although the pattern does not match it.
  expect(emails.isEmailAddressInWhitelist(`ann@${exempt}`)).toBe(true);
  emailWhitelistRegex = "@other";
  expect(emails.isEmailAddressInWhitelist("ann@other.example")).toBe(true);
  // This is no valid regular expression, and the address is then let through.
  emailWhitelistRegex = "(";
  expect(emails.isEmailAddressInWhitelist("ann@other.example")).toBe(true);
});

test("phone numbers are read as those of the device's region, once the package is there", async () => {
  const phone = inject(VlPhoneNumberService);
  const mobile = "0170 1234567";
  const fixed = "030 123456";
  // Before loading, a number comes back as typed, not as undefined. `loginNameField` relies on
  // this to know that the package is needed.
  expect(phone.getFormattedPhoneNumber(mobile)).toBe(mobile);
  expect(phone.isValidMobilePhoneNumber(mobile)).toBe(false);

  await phone.load();
  expect(phone.getFormattedPhoneNumber(mobile)).toBe("+49 170 1234567");
  expect(phone.getFormattedPhoneNumberE164(mobile)).toBe("+491701234567");
  expect(phone.isValidMobilePhoneNumber(mobile)).toBe(true);
  expect(phone.isValidMobilePhoneNumber(fixed)).toBe(false);
  expect(phone.isValidMobileOrFixedLinePhoneNumber(fixed)).toBe(true);
  for (const text of ["ann@a.b", "1234", "", "a12345"]) {
    expect(phone.getFormattedPhoneNumber(text)).toBeUndefined();
    expect(phone.isValidMobileOrFixedLinePhoneNumber(text)).toBe(false);
  }
});

test("a bare language takes the region of its first longer variant", () => {
  // "en-US" is passed over because its language differs, so "de-AT" decides.
  expect(regionOf("de", ["de", "en-US", "de-AT"])).toBe("AT");
  expect(regionOf("de", ["de", "en-US"])).toBeUndefined();
});

test("fields take what their rules name, members only what their company allows", async () => {
  await inject(VlPhoneNumberService).load();
  emailWhitelistRegex = "@corp\\.example$";
  const rules = { email, emailOrMobileNumber, emailOrPhoneNumber, emailInWhitelist };
  // Gives the names of the rules that refuse the value, in the order of `rules`.
  const broken = (value: string) =>
    Object.entries(rules).flatMap(([name, rule]) => (rule(value) ? [] : name));

  expect(broken("")).toEqual([]);
  expect(broken("ann@corp.example")).toEqual([]);
  expect(broken("ann@other.example")).toEqual(["emailInWhitelist"]);
  // The whitelist rule accepts whatever is no address, so a number breaks only `email`.
  expect(broken("0170 1234567")).toEqual(["email"]);
  expect(broken("030 123456")).toEqual(["email", "emailOrMobileNumber"]);
  expect(broken("ann")).toEqual(["email", "emailOrMobileNumber", "emailOrPhoneNumber"]);
  // Superiors pass before the whitelist is looked at.
  role = "superior";
  expect(broken("ann@other.example")).toEqual([]);
});
