import { markRaw } from "vue";
import { EditedRecord } from "@/base/records/edited-record";
import { isEqual } from "@/base/utils/is-equal";
import { dropBlanks, mistakeIn, readSetting, type Setting, type SettingsSection } from "./setting";

/** A record while the settings of a page change it. */
export class EditedSettings<R extends object> extends EditedRecord<R> {
  readonly sections: SettingsSection<R>[];

  constructor(record: R, sections: SettingsSection<R>[]) {
    super(complete(record, settingsOf(sections)));
    // Values of the table get into the record, and live ones cannot be copied.
    this.sections = markRaw(sections);
  }

  override follow(present: R): void {
    super.follow(complete(present, settingsOf(this.sections)));
  }

  override reset(): void {
    super.reset();
    this.wasChecked = false;
  }

  /** Passwords are kept nowhere. */
  protected override isSecret(field: keyof R): boolean {
    return settingsOf(this.sections).some(
      (one) => one.field === field && one.control === "text" && one.type === "password",
    );
  }

  /** Of a field with several parts, each may have changed by itself. */
  hasSettingChanged(setting: Setting<R>): boolean {
    return (
      this.hasChanged(setting.field) &&
      !isEqual(readSetting(setting, this.draft), readSetting(setting, this.before))
    );
  }

  /** Shows what is wrong, and answers whether nothing is. */
  check(): boolean {
    this.wasChecked = true;
    const settings = settingsOf(this.sections);
    for (const setting of settings) dropBlanks(setting, this.draft);
    return settings.every(
      (setting) =>
        setting.isShown?.(this.draft) === false ||
        !mistakeIn(setting, readSetting(setting, this.draft)),
    );
  }
}

export function settingsOf<R>(sections: SettingsSection<R>[]): Setting<R>[] {
  return sections.flatMap(({ settings }) => settings).filter((one) => one.control !== "fact");
}

/**
 * With what missing fields and empty lists mean: whoever sets something and takes it back has changed
 * nothing.
 */
function complete<R extends object>(record: R, settings: Setting<R>[]): R {
  const completed = { ...record } as Record<string, unknown>;
  for (const { field, part, none } of settings) {
    if (!part) completed[field] = isEmptyList(completed[field]) ? none : (completed[field] ?? none);
    else if (completed[field]) completed[field] = { [part]: none, ...completed[field] };
  }
  return completed as R;
}

const isEmptyList = (value: unknown) => Array.isArray(value) && value.length === 0;
