/*
 * Checks the form of an e-mail address, and whether the tenant's expression admits it. The
 * tenant's properties are read at each check, while the compiled expression is kept until its
 * source changes.
 */
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";

const REGEXP_EMAIL = /^[^@\s]+@[^@\s]+\.[^@\s]+$/i;

/** The app's rules for e-mail addresses. */
export class VlEmailService {
  private whitelist?: { source?: string; pattern?: RegExp };

  isValidEmailAddress(text?: string): boolean {
    return REGEXP_EMAIL.test(text ?? "");
  }

  /** Whether the company lets people with this address register. */
  isEmailAddressInWhitelist(address: string): boolean {
    const pattern = this.currentWhitelist();
    if (!pattern) return true;
    const { emailWhitelistExemptDomains } = BASE_CONFIG.settings;
    const isExempt = emailWhitelistExemptDomains.some((domain) => address.endsWith(`@${domain}`));
    return isExempt || pattern.test(address);
  }

  /** Each company has its own: the expression is read anew when it changes. */
  private currentWhitelist(): RegExp | undefined {
    const { emailWhitelistRegex: source } = inject(
      TenantConfigurationService,
    ).getTenantProperties();
    // An absent or broken source is remembered, too, so it is not compiled and logged again at
    // each check.
    if (!this.whitelist || this.whitelist.source !== source) {
      this.whitelist = { source, pattern: compile(source) };
    }
    return this.whitelist.pattern;
  }
}

function compile(source?: string): RegExp | undefined {
  try {
    // Without the "g" flag, test() keeps no position between calls, so one pattern can serve many
    // checks.
    return source ? new RegExp(source, "i") : undefined;
  } catch (error) {
    vlRemoteLogger.error("VlEmailService: The e-mail whitelist is no regular expression", error);
    return undefined;
  }
}
