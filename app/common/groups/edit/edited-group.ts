import { layOver } from "@/base/records/lay-over";
import { changedTexts, haveCollided, type Origins } from "@/base/records/texts-of";
import { plain } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import { DEFAULT_COLOR } from "@/common/color-scheme/color-scheme";
import { pickSquarePicture } from "@/common/files/pick-picture";
import { Live } from "@/live";
import { Field, required } from "@/ui/forms/field";
import { Form } from "@/ui/forms/form";
import type { Keepable } from "@/ui/forms/kept-changes";
import { mergeMembers } from "../edit-members";
import type { Group, GroupOptions } from "../group";
import { type Members, membersOf } from "../member-roles";

type Looks = Pick<Group, "name" | "description" | "options">;

/** All that is changed together. */
interface Edits {
  looks: Looks;
  members?: Members;
}

/** What somebody makes of a group, until it is saved. */
export class EditedGroup extends Live implements Keepable {
  readonly name: Field;
  readonly form: Form;
  description: string;
  options: GroupOptions;
  /** Waits to be uploaded. Until then only this person sees it. */
  picture?: { file: Blob; url: string };
  private readonly before: Edits;
  private readonly origins: Origins = new Map();

  constructor(
    { name, description, options }: Looks,
    /** Where they are changed together with the rest. */
    public members?: Members,
  ) {
    super();
    this.name = new Field(name, { rules: { required } });
    this.form = new Form(this.name);
    this.description = description;
    this.options = { ...plain(options), color: options?.color || DEFAULT_COLOR };
    this.before = this.takeEdits();
  }

  get looks() {
    return { name: this.name.value.trim(), description: this.description, options: this.options };
  }

  get hasChanges(): boolean {
    return Boolean(this.picture) || !isEqual(this.takeEdits(), plain(this.before));
  }

  /** Lays what was changed here over the group as it is now: the rest may be new, and of somebody else. */
  layOver<T extends Looks & Members>(present: T): T {
    const options = { color: DEFAULT_COLOR, ...present.options };
    const { before, members } = this;
    const changed = layOver({ ...present, options }, before.looks, this.looks);
    if (!members) return changed;
    return { ...changed, ...mergeMembers(before.members!, members, membersOf(present)) };
  }

  hasCollidedWith(present: Looks & Members): boolean {
    return haveCollided(present, changedTexts(plain(this.before).looks, this.looks, this.origins));
  }

  takeChanges(): { before: Edits; after: Edits } {
    return { before: plain(this.before), after: this.takeEdits() };
  }

  giveBack({ before, after }: { before: Edits; after: Edits }): void {
    const changed = changedTexts(before.looks, after.looks);
    for (const [place, { was }] of changed) this.origins.set(place, was);
    const { looks, members } = this.takeEdits();
    this.put({
      looks: layOver(looks, before.looks, after.looks),
      members: members && mergeMembers(before.members!, after.members!, members),
    });
  }

  reset(): void {
    this.origins.clear();
    this.dropPicture();
    this.put(plain(this.before));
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

  /** As they stand, also while the name is being typed. */
  private takeEdits(): Edits {
    const { name, description, options, members } = this;
    const looks = { name: name.typed, description, options: { ...plain(options) } };
    return { looks, members: plain(members) };
  }

  private put({ looks: { name, description, options }, members }: Edits): void {
    this.name.put(name);
    Object.assign(this, { description, options: { ...options }, members });
  }
}
