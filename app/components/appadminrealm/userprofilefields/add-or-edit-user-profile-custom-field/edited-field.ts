/*
 * Holds a profile field while it is being designed and turns it into what is sent. Missing
 * settings are filled in on opening, so the draft is complete for every type of field. Each type
 * may carry settings of the others until it is saved, and only then is the surplus left out. That
 * way somebody can switch the type back and forth without losing anything. Values are renumbered
 * when one is added or removed, and on saving over a stored field the draft is combined with its
 * present state.
 */
import { type LanguageContainer, VlLanguageService } from "@/base/language/vl-language.service";
import { type Changes, EditedRecord } from "@/base/records/edited-record";
import { layOver } from "@/base/records/lay-over";
import { plain } from "@/base/storage/stored-entry";
import type {
  CustomFieldConfig,
  EditedAttribute,
  EditedProfileField,
} from "@/base/tenant/tenant-properties";
import { omit } from "@/base/utils/omit";
import { inject } from "@/registry";
import { laidOver } from "@/ui/forms/laid-over";
import { EditedLanguages } from "@/ui/language/edited-languages";

type FieldType = CustomFieldConfig["type"];

/** What missing settings mean. */
const UNSET = {
  mandatory: false,
  unique: false,
  refId: false,
  multiFactorAuth: false,
  outboundAuthenticationMapping: "",
  notification: { show: false, effect: "confetti", text: {} as LanguageContainer },
};

/**
 * Settings and values are present in each draft, so its readers need no checks for undefined.
 */
type Draft = EditedProfileField & typeof UNSET & { multiSelectAttributes: EditedAttribute[] };

const ONLY_OF_TEXTS = ["unique", "refId", "multiFactorAuth"] as const;
const ONLY_OF_DATES = ["emoji", "notification"] as const;

/** A profile field while somebody designs it. */
export class EditedField extends EditedRecord<Draft> {
  readonly languages = new EditedLanguages(() => [this.draft.names, this.draft.notification.text]);

  constructor(field?: CustomFieldConfig) {
    // Later entries win. The notification is merged on its own, as a stored one with only show set
    // would otherwise replace the defaults and lose the effect and the text.
    super({
      names: { [inject(VlLanguageService).getLanguage()]: "" },
      type: "text",
      enabled: true,
      ...UNSET,
      ...plain(field),
      notification: { ...UNSET.notification, ...plain(field)?.notification },
      multiSelectAttributes: inOrder(field?.multiSelectAttributes),
    });
  }

  /** Values know their place among the others. */
  set values(values: EditedAttribute[]) {
    // Positions start at 1 and follow the order of the list, whatever the values brought along.
    this.draft.multiSelectAttributes = values.map((value, index) => ({
      ...value,
      position: index + 1,
    }));
  }

  get values(): EditedAttribute[] {
    return this.draft.multiSelectAttributes;
  }

  addValue(value: EditedAttribute): void {
    // The back end gives out ids only on saving. Until then this one lets keyOf tell new values
    // apart.
    const tempIdUntilEntityWasSaved = `temp_${Date.now()}`;
    this.values = [...this.values, { ...value, tempIdUntilEntityWasSaved }];
  }

  /**
   * Both sides get the whole value and not just the changed parts, so that it can be found among
   * the others by its id. Values not named here stay as they are.
   */
  changeValue(value: EditedAttribute, { before, after }: Changes<EditedAttribute>): void {
    const stored = { ...plain(value) };
    this.giveBack({
      before: { multiSelectAttributes: [{ ...stored, ...before }] },
      after: { multiSelectAttributes: [layOver(stored, before, after)] },
    });
  }

  removeValue(value: EditedAttribute): void {
    // Compared by key, since the given object may be a copy of the one in the draft. The rest
    // moves up to close the gap.
    this.values = this.values.filter((one) => keyOf(one) !== keyOf(value));
  }

  /** As it is saved: what somebody has set for another type, before choosing this one, is left out. */
  toSave(): EditedProfileField {
    return fit(this.takeCopy());
  }

  /** Laid over the field as others have left it. */
  async toSaveOver(load: () => Promise<CustomFieldConfig | undefined>) {
    const { customFieldId, position, ...field } = await laidOver(this, async () => {
      // A field that has been deleted meanwhile is passed on as undefined.
      const present = await load();
      const multiSelectAttributes = inOrder(present?.multiSelectAttributes);
      return present && { ...present, multiSelectAttributes };
    });
    // Id and position are added after fitting, so they are sent whatever the type.
    return { ...fit(field), customFieldId, position };
  }
}

/**
 * A text field loses emoji, notification and values. A date loses the settings of texts and the
 * values, and an email field loses all of these.
 */
function fit(field: EditedProfileField): EditedProfileField {
  let fitting = field;
  if (field.type !== "text") fitting = omit(fitting, ...ONLY_OF_TEXTS);
  if (field.type !== "date") fitting = omit(fitting, ...ONLY_OF_DATES);
  return omit(
    fitting,
    field.type === "multi-select" ? "outboundAuthenticationMapping" : "multiSelectAttributes",
  );
}

/**
 * Sorts a copy, so the list of the caller keeps its order. A missing list becomes an empty one.
 */
const inOrder = <T extends EditedAttribute>(values: T[] = []) =>
  values.toSorted((a, b) => a.position - b.position);

/**
 * The temporary id comes first, as a value that has not been saved has no other.
 */
export const keyOf = (value: EditedAttribute) =>
  value.tempIdUntilEntityWasSaved ?? value.multiSelectAttributeId ?? "";

/**
 * The compiler rejects an unknown type here but does not notice a missing one, so a new type has
 * to be added by hand.
 */
export const FIELD_TYPES: FieldType[] = [
  "text",
  "number",
  "date",
  "multi-select",
  "email",
  "tel",
  "url",
  "qr-code",
  "longitude-latitude",
];
