/*
 * Checks what SendEmailService hands to the link opener: recipient, subject, and the plain and
 * HTML bodies. The services around it are replaced in the registry, so nothing leaves the test,
 * and each mail is read back from the calls of sendEmailTo. One test passes no sender, the other
 * lets the service look up the signed-in person.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { BASE_CONFIG, Config } from "@/config";
import { inject, provide } from "@/registry";
import { VlOpenUrlService } from "@/ui/links/vl-open-url.service";
import { SendEmailService } from "./send-email.service";

const { appName } = BASE_CONFIG.settings;
const sendEmailTo = vi.fn();
const getCurrentUser = vi.fn();

beforeEach(() => {
  // The tests read calls by index, so calls left from an earlier test would shift them.
  sendEmailTo.mockReset();
  // Set anew before each test, which also replaces the rejection that the feedback test leaves
  // behind. The address is there but marked as not known, while the phone number may be shown.
  getCurrentUser.mockResolvedValue({
    user: { id: "u1", email: "hidden@a.com", mobilePhoneNumber: "+4917" },
    smallProfile: {
      userDisplayName: "Lee & <Sons>",
      userEmailAddressIsKnown: false,
      userPhoneNumberIsKnown: true,
    },
  } as UserWrapper);
  provide(VlOpenUrlService, { sendEmailTo });
  provide(UserService, { signedIn: () => true });
  provide(UserCacheService, { getCurrentUser });
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({ appKey: "a", tenantKey: "t", supportEmail: "help@a.com" }),
  });
});
afterEach(() => (Config.IsBuildTargetBrowser = true));

test("a mail without a subject has the app's name, and no facts that nobody gave", () => {
  inject(SendEmailService).sendEmail("", "1 < 2");
  const { to, subject, plainBody, htmlBody } = sendEmailTo.mock.calls[0]![0];
  expect({ to, subject }).toEqual({ to: "help@a.com", subject: appName });
  // Three line breaks follow the text and joining the lines adds a fourth, hence exactly four.
  expect(plainBody).toMatch(/^1 < 2\n{4}-- USER INFO --\nApp name: /);
  expect(plainBody).toContain("\nUser: -\nEmail: -\nPhone: -\nUser id: -\n\n-- BROWSER INFO --\n");
  // Escaping comes before the tags are put in, so the sign in the text turns into an entity while
  // the strong and br tags stay markup.
  expect(htmlBody).toMatch(/^1 &lt; 2(<br>){4}<strong>-- USER INFO --<\/strong><br>App name: /);
  expect(htmlBody).toContain("<br><br><strong>-- DEVICE INFO --</strong><br>App version: ");
});

test("feedback tells who writes, but not what the person hides", async () => {
  await inject(SendEmailService).sendFeedback("ratings@a.com");
  const { to, plainBody, htmlBody } = sendEmailTo.mock.calls[0]![0];
  expect(to).toBe("ratings@a.com");
  expect(plainBody).toContain("User: Lee & <Sons>\nEmail: -\nPhone: +4917\nUser id: u1");
  expect(htmlBody).toContain("User: Lee &amp; &lt;Sons&gt;<br>");

  // A failed lookup must not stop the mail: it opens with dashes for the person, and without an
  // address it goes to the support address.
  getCurrentUser.mockRejectedValue(new Error("offline"));
  await inject(SendEmailService).sendFeedback();
  expect(sendEmailTo.mock.calls[1]![0]).toMatchObject({ to: "help@a.com" });
  expect(sendEmailTo.mock.calls[1]![0].plainBody).toContain("User: -\n");
});
