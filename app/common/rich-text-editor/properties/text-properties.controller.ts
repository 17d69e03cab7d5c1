import { t } from "@/base/language/texts";
import { Field } from "@/ui/forms/field";
import { DialogController } from "@/ui/modal/dialog";

/** Something that is chosen from a list or, without one, a number. */
export interface Property {
  name: string;
  label: string;
  options?: { value: string; text: string }[];
}

type Values = Record<string, string>;

interface Parameters {
  title: string;
  properties: Property[];
  values: Values;
}

const isNumber = (value: string) => /^\d{1,6}$/.test(value.trim());

/** Asks how a list, a table or a cell is to look. */
export class TextPropertiesController extends DialogController<Parameters, Values> {
  readonly title = this.parameters.title;
  readonly properties = this.parameters.properties.map(({ name, label, options }) => {
    const value = this.parameters.values[name] ?? "";
    const isListed = options?.some((option) => option.value === value);
    return {
      name,
      label,
      field: new Field(value, { rules: options ? {} : { number: isNumber } }),
      // Other clients write values that are not offered here.
      options: isListed
        ? options
        : options && [{ value, text: t("rich-text-editor.label.as_it_is") }, ...options],
    };
  });

  done(): void {
    if (!this.properties.every(({ field }) => field.check())) return;
    this.closeModal(
      Object.fromEntries(this.properties.map(({ name, field }) => [name, field.value.trim()])),
    );
  }
}
