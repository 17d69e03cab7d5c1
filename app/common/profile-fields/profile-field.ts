import { UserService } from "@/base/session/user.service";
import { AppSystemService, type NamedProfileField } from "@/base/tenant/app-system.service";
import type {
  CustomFieldConfig,
  MultiSelectAttribute,
  Protection,
} from "@/base/tenant/tenant-properties";
import { email, emailOrPhoneNumber } from "@/common/contact/contact-rules";
import { VlPhoneNumberService } from "@/common/contact/vl-phone-number.service";
import { readProfilePlace } from "@/common/places/profile-place";
import { Live } from "@/live";
import { inject } from "@/registry";
import { atMost, Field, required, type Rules } from "@/ui/forms/field";
import { TakenCheck } from "@/ui/forms/taken-check";
import { isWebAddress } from "@/ui/links/addresses";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { readNumber, toStoredNumber, toTypedNumber } from "./decimal-number";
import { ProfileFieldDataService } from "./profile-field-data.service";
import {
  appliesTo,
  attributesInOrder,
  chosenIds,
  type ProfileValues,
  valuesToKeep,
} from "./profile-values";

interface Options {
  /** The profile is that of the signed-in person, or of somebody who is about to register. */
  isUserHimself: boolean;
  /** Whoever invites somebody need not know everything. */
  ignoreRequired?: true;
  /** Hears of every change by the person. */
  onChange?: (profileField: ProfileField) => void;
}

type FieldType = CustomFieldConfig["type"];

const LARGEST_NUMBER = 999_999_999_999_999;
const SMALLEST_NUMBER = -99_999_999_999_999;

/** What a changed value must be, by the type of its field. An empty one breaks none of these rules. */
const FORMATS: Partial<Record<FieldType, Rules<string>>> = {
  text: { maxlength: atMost(400) },
  "qr-code": { maxlength: atMost(500) },
  email: { maxlength: atMost(100), email },
  tel: { maxlength: atMost(100), tel: emailOrPhoneNumber },
  url: {
    maxlength: atMost(200),
    url: (value) => !value || (isWebAddress(value) && URL.canParse(value)),
  },
  "longitude-latitude": { place: (value) => !value || readProfilePlace(value) !== undefined },
  number: {
    number: (value) => !value || readNumber(value) !== undefined,
    number_min: (value) => (readNumber(value) ?? 0) >= SMALLEST_NUMBER,
    number_max: (value) => (readNumber(value) ?? 0) <= LARGEST_NUMBER,
  },
};

/** The company's profile fields in a form, filled with the values of one person. */
export function makeProfileFields(record: ProfileValues, options: Options): ProfileField[] {
  const fields: ProfileField[] = inject(AppSystemService)
    .getUserProfileCustomFields()
    .map((config) => new ProfileField(config, record, options, valueOfField));
  function valueOfField(fieldId: string): string | undefined {
    return fields.find(({ id }) => id === fieldId)?.field.typed ?? record[`custom${fieldId}`];
  }
  return fields;
}

/**
 * All values as the back end takes them, which clears a field whose value is missing: what was changed
 * here, laid over the record as it is now.
 */
export function valuesToStore(fields: ProfileField[], present: ProfileValues): ProfileValues {
  const values = valuesToKeep(present);
  for (const { id, field, valueToStore } of fields) {
    if (field.hasNewValue()) values[`custom${id}`] = valueToStore;
  }
  return values;
}

/** One of the company's profile fields in a form. */
export class ProfileField extends Live {
  readonly id: string;
  readonly isWritable: boolean;
  readonly isRequired: boolean;
  readonly field: Field;
  private readonly isReadable: boolean;
  private readonly stored: string | undefined;
  private readonly uniqueness = new TakenCheck((value) => this.isTaken(value));

  constructor(
    readonly config: NamedProfileField,
    record: ProfileValues,
    private readonly options: Options,
    private readonly valueOfField: (fieldId: string) => string | undefined,
  ) {
    super();
    const { isUserHimself, ignoreRequired } = options;
    const system = inject(AppSystemService);
    const isAllowed = (protection?: Protection) =>
      system.isProtectedButAllowedForCurrentUser(protection, isUserHimself);
    this.id = config.customFieldId;
    this.isReadable = isAllowed(config.readProtection);
    this.isWritable = isAllowed(config.writeProtection);
    this.isRequired =
      config.mandatory && this.isWritable && (!ignoreRequired || Boolean(config.multiFactorAuth));
    this.stored = record[`custom${this.id}`];
    const typed = config.type === "number" ? toTypedNumber(this.stored ?? "") : this.stored;
    this.field = new Field<string>(typed ?? "", {
      rules: this.rules(typed ?? ""),
      delay: 500,
      onChange: () => this.changed(),
    });
  }

  get isUserHimself(): boolean {
    return this.options.isUserHimself;
  }

  get label(): string {
    const { customFieldConfigDisplayName: name } = this.config;
    return this.isRequired ? `${name} *` : name;
  }

  /** Follows the other fields while they are filled in. */
  get isVisible(): boolean {
    return this.isReadable && appliesTo(this.config, this.valueOfField);
  }

  get isChecking(): boolean {
    return this.uniqueness.isRunning;
  }

  get chosen(): string[] {
    return chosenIds(this.field.typed);
  }

  get attributes(): MultiSelectAttribute[] {
    return attributesInOrder(this.config);
  }

  /** Blanks around a value are slips, most of them of keyboards that complete words. */
  get valueToStore(): string | undefined {
    if (!this.field.hasNewValue()) return this.stored;
    const typed = this.field.typed.trim();
    if (this.config.type === "number") return toStoredNumber(typed);
    return typed || this.config.type !== "date" ? typed : undefined;
  }

  /** Takes a value that was picked and not typed. */
  pick(value: string): void {
    this.field.type(value);
    this.field.leave();
  }

  /** The back end has refused the value, because somebody else has it. */
  markAsTaken(): void {
    this.uniqueness.put(this.field.typed, "taken");
  }

  /** Resolves when it is known whether somebody else has the value. */
  checked(): Promise<void> {
    return this.uniqueness.settled();
  }

  /** Nobody is held up by what they cannot see or change, or by what was there before. */
  private rules(initial: string): Rules<string> {
    const rules: Rules<string> = {
      required: (value) => !this.isRequired || required(value),
      taken: (value) => !this.uniqueness.found("taken", value),
    };
    for (const [name, isFine] of Object.entries(FORMATS[this.config.type] ?? {})) {
      rules[name] = (value) => value === initial || isFine(value.trim());
    }
    const ifAsked = (rule: (value: string) => boolean) => (value: string) =>
      !this.isVisible || !this.isWritable || rule(value);
    return Object.fromEntries(Object.entries(rules).map(([name, rule]) => [name, ifAsked(rule)]));
  }

  private changed(): void {
    const { field, config } = this;
    if (config.type === "tel") {
      const formatted = inject(VlPhoneNumberService).getFormattedPhoneNumber(field.typed);
      field.put(formatted ?? field.typed);
    }
    const isNew = Boolean(this.valueToStore) && this.valueToStore !== this.stored;
    if (config.unique && isNew && inject(UserService).signedIn()) {
      this.uniqueness.start(field.typed);
    }
    this.options.onChange?.(this);
  }

  private async isTaken(value: string): Promise<boolean> {
    try {
      await inject(ProfileFieldDataService).validateUniqueValueCustomField(this.id, value.trim());
      return false;
    } catch (error) {
      return inject(ServerErrorService).conflict(error);
    }
  }
}
