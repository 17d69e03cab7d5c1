import { inject } from "@/registry";
import { atMost, Field, required, type Rules } from "@/ui/forms/field";
import { email, emailOrMobileNumber } from "./contact-rules";
import { VlPhoneNumberService } from "./vl-phone-number.service";

/** What a person signs in with, as the back end takes it. */
export interface LoginName {
  username?: string;
  mobilePhoneNumber?: string;
}

interface Options {
  /** Numbers are refused as wrong addresses. */
  isEmailOnly?: boolean;
  isOptional?: boolean;
  /** Rules beyond those that hold everywhere. */
  rules?: Rules<string>;
  onChange?: () => void;
}

/** A field for an e-mail address or mobile number. A number is put into its international form. */
export function loginNameField(initial = "", options: Options = {}): Field {
  const { isEmailOnly = false, isOptional = false, rules, onChange } = options;
  const phone = inject(VlPhoneNumberService);
  const field: Field = new Field(initial, {
    rules: {
      required: (name) => isOptional || required(name),
      maxlength: atMost(64),
      invalid: isEmailOnly ? email : emailOrMobileNumber,
      ...rules,
    },
    onChange() {
      void takeNumber();
      onChange?.();
    },
  });
  function formatNumber(): boolean {
    const formatted = isEmailOnly ? undefined : phone.getFormattedPhoneNumber(field.typed);
    if (formatted) field.put(formatted);
    return Boolean(formatted);
  }
  /** What knows the form of numbers comes with the first one: most people type an address. */
  async function takeNumber(): Promise<void> {
    if (!formatNumber()) return;
    await phone.load();
    formatNumber();
  }
  void takeNumber();
  return field;
}

export function loginNameForServer(name: string): LoginName {
  const mobilePhoneNumber = inject(VlPhoneNumberService).getFormattedPhoneNumberE164(name);
  return mobilePhoneNumber ? { mobilePhoneNumber } : { username: name };
}
