import { layOver } from "@/base/records/lay-over";
import { plain } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import { DEFAULT_COLOR } from "@/common/color-scheme/color-scheme";
import { pickSquarePicture } from "@/common/files/pick-picture";
import { Live } from "@/live";
import { Field, required } from "@/ui/forms/field";
import { Form } from "@/ui/forms/form";
import type { Group, GroupOptions } from "../group";

type Looks = Pick<Group, "name" | "description" | "options">;

/** What somebody makes of a group, until it is saved. */
export class EditedGroup extends Live {
  readonly name: Field;
  readonly form: Form;
  description: string;
  options: GroupOptions;
  /** Waits to be uploaded. Until then only this person sees it. */
  picture?: { file: Blob; url: string };
  private readonly before: Required<Looks>;

  constructor({ name, description, options }: Looks) {
    super();
    this.name = new Field(name, { rules: { required } });
    this.form = new Form(this.name);
    this.description = description;
    this.options = { ...plain(options), color: options?.color || DEFAULT_COLOR };
    this.before = { name, description, options: { ...this.options } };
  }

  get looks() {
    return { name: this.name.value.trim(), description: this.description, options: this.options };
  }

  hasChanges(): boolean {
    const { description, options, before } = this;
    return (
      Boolean(this.picture) ||
      this.name.hasNewValue() ||
      description !== before.description ||
      !isEqual(options, before.options)
    );
  }

  /** Lays what was changed here over the group as it is now: the rest may be new, and of somebody else. */
  layOver<T extends Looks>(present: T): T {
    const options = { color: DEFAULT_COLOR, ...present.options };
    return layOver({ ...present, options }, this.before, this.looks);
  }

  async choosePicture(): Promise<void> {
    const file = await pickSquarePicture();
    if (!file) return;
    this.dropPicture();
    this.picture = { file, url: URL.createObjectURL(file) };
  }

  dropPicture(): void {
    if (this.picture) URL.revokeObjectURL(this.picture.url);
    this.picture = undefined;
  }
}
