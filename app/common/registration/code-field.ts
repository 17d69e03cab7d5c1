import { Field, required } from "@/ui/forms/field";

/** A field for one of the codes that the back end sends. Blanks around it come with copying. */
export function codeField(initial = "", onChange?: () => void): Field {
  const field: Field = new Field(initial, {
    rules: {
      required,
      length: (code) => code.trim().length === 6,
      pattern: (code) => /^[a-z0-9]*$/i.test(code.trim()),
    },
    onChange(code) {
      field.put(code.trim());
      onChange?.();
    },
  });
  return field;
}
