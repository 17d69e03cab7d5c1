import { QInput, type QInputProps, type QInputSlots } from "quasar";
import type { PublicProps } from "vue";

interface Props extends Omit<
  QInputProps,
  "modelValue" | "onUpdate:modelValue" | "clearable" | "type"
> {
  modelValue: string | undefined;
  "onUpdate:modelValue"?: (text: string) => void;
  type?: "text" | "textarea" | "email" | "url" | "password";
}

/** Quasar's input for texts. It answers `null` only where it can be cleared, and numbers only for numbers. */
export default QInput as unknown as new () => Omit<QInput, "$props"> & {
  $props: PublicProps & Props;
  $slots: QInputSlots;
};
