import { DialogController } from "@/ui/modal/dialog";

export interface SelectOption {
  value: string;
  description: string;
  /** Small, after the description. */
  descriptionDetail?: string;
  isChecked?: boolean;
  /** The person sees the choice and cannot change it. */
  disabled?: boolean;
}

interface Parameters {
  title?: string;
  selectOptions: SelectOption[];
}

/** Lets people check any of several options. The opener gets a changed copy of them. */
export class MultiSelectController extends DialogController<Parameters, SelectOption[]> {
  readonly title = this.parameters.title;
  readonly selectOptions = this.parameters.selectOptions.map((option) => ({ ...option }));

  selectAllOptions(): void {
    this.checkAll(true);
  }

  deselectAllOptions(): void {
    this.checkAll(false);
  }

  save(): void {
    this.closeModal(this.selectOptions);
  }

  private checkAll(isChecked: boolean): void {
    for (const option of this.selectOptions) if (!option.disabled) option.isChecked = isChecked;
  }
}
