import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import { VlEmailService } from "./vl-email.service";
import { VlPhoneNumberService } from "./vl-phone-number.service";

/** Rules for fields that take e-mail addresses and phone numbers. An empty field breaks none of them. */

export function email(value: string): boolean {
  return !value || inject(VlEmailService).isValidEmailAddress(value);
}

export function emailOrMobileNumber(value: string): boolean {
  return email(value) || inject(VlPhoneNumberService).isValidMobilePhoneNumber(value);
}

export function emailOrPhoneNumber(value: string): boolean {
  return email(value) || inject(VlPhoneNumberService).isValidMobileOrFixedLinePhoneNumber(value);
}

/** Members invite only to addresses that their company allows; administrators and superiors to all. */
export function emailInWhitelist(value: string): boolean {
  if (!value || inject(UserService).hasRoleAdminOrSuperior()) return true;
  return !email(value) || inject(VlEmailService).isEmailAddressInWhitelist(value);
}
