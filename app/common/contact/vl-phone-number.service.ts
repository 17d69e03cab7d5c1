import type { CountryCode, PhoneNumber } from "libphonenumber-js";
import { markRaw } from "vue";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { Live } from "@/live";
import { inject } from "@/registry";

/**
 * Phone numbers as people type them. One without country code is read as a number of the device's
 * region. The package that knows the numbers of the world is large, and comes with the first number;
 * until then nothing parses.
 */
export class VlPhoneNumberService extends Live {
  private readonly region = regionOf(navigator.language, navigator.languages);
  private parseNumber?: (text: string, region?: CountryCode) => PhoneNumber | undefined;
  /** Screens ask while they are drawn, and must not be drawn anew for having asked. */
  private readonly package = markRaw({ isNeeded: false });

  /** Brings the package, for those who cannot do without it. */
  async load(): Promise<void> {
    try {
      const { parsePhoneNumberFromString } = await import("libphonenumber-js/max");
      this.parseNumber = parsePhoneNumberFromString;
    } catch (error) {
      vlRemoteLogger.error("VlPhoneNumberService: Error loading the package", error);
    }
  }

  /** International form; the text itself where it does not parse; nothing for what is no number. */
  getFormattedPhoneNumber(text: string): string | undefined {
    return isPlausible(text) ? (this.parse(text)?.formatInternational() ?? text) : undefined;
  }

  /** As `getFormattedPhoneNumber`, in the form for the back end: "+" and digits. */
  getFormattedPhoneNumberE164(text: string): string | undefined {
    return isPlausible(text) ? (this.parse(text)?.number ?? text) : undefined;
  }

  isValidMobilePhoneNumber(text: string): boolean {
    const number = isPlausible(text) ? this.parse(text) : undefined;
    if (!number?.isValid()) return false;
    return ["MOBILE", "FIXED_LINE_OR_MOBILE"].includes(number.getType() ?? "");
  }

  isValidMobileOrFixedLinePhoneNumber(text: string): boolean {
    return isPlausible(text) && Boolean(this.parse(text)?.isValid());
  }

  private parse(text: string): PhoneNumber | undefined {
    if (!this.package.isNeeded) {
      this.package.isNeeded = true;
      inject(VlUpdateService).afterStartup(() => void this.load());
    }
    return this.parseNumber?.(text, this.region);
  }
}

/** Whether a text may be meant as a phone number, and not as a name or an e-mail address. */
function isPlausible(text: string): boolean {
  return text.length >= 5 && !/^[a-z]/i.test(text) && !text.includes("@");
}

/** The region of the device; for a bare language, that of its first longer variant. */
export function regionOf(language: string, languages: readonly string[]): CountryCode | undefined {
  const isBare = language.length === 2;
  const tag = isBare ? languages.find((l) => l.length > 2 && l.startsWith(language)) : language;
  try {
    return new Intl.Locale(tag ?? "").region as CountryCode | undefined;
  } catch {
    return undefined;
  }
}
