import { EditedRecord } from "@/base/records/edited-record";
import { plain } from "@/base/storage/stored-entry";
import { DEFAULT_COLOR } from "@/common/color-scheme/color-scheme";
import { pickSquarePicture } from "@/common/files/pick-picture";
import { mergeMembers } from "../edit-members";
import type { Group, GroupOptions } from "../group";
import { type Members, membersOf } from "../member-roles";

type Looks = Pick<Group, "name" | "description" | "options">;

interface Edits extends Looks {
  options: GroupOptions;
  /** Where they are changed together with the rest. */
  members?: Members;
}

/** What somebody makes of a group, until it is saved. */
export class EditedGroup extends EditedRecord<Edits> {
  /** Waits to be uploaded. Until then only this person sees it. */
  picture?: { file: Blob; url: string };

  constructor({ name, description, options }: Looks, members?: Members) {
    super({ name, description, options: withColor(options), members });
  }

  get isNamed(): boolean {
    return Boolean(this.draft.name.trim());
  }

  override get hasChanges(): boolean {
    return Boolean(this.picture) || super.hasChanges;
  }

  /** Lays what was changed here over the group as it is now: the rest may be new, and of somebody else. */
  override layOver<R extends object>(present: R): R {
    const group = present as R & Looks & Members;
    const { members, ...changed } = super.layOver({
      ...group,
      options: withColor(group.options),
      members: membersOf(group),
    });
    return { ...changed, ...members, name: changed.name.trim() } as R;
  }

  override reset(): void {
    super.reset();
    this.dropPicture();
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

  /** Nobody has two roles. */
  protected override merge<R extends object>(
    present: R & Partial<Edits>,
    before: Partial<Edits>,
    after: Partial<Edits>,
  ): R {
    const merged = super.merge(present, before, after);
    if (!before.members || !after.members || !present.members) return merged;
    return { ...merged, members: mergeMembers(before.members, after.members, present.members) };
  }
}

const withColor = (options?: GroupOptions): GroupOptions => ({
  ...plain(options),
  color: options?.color || DEFAULT_COLOR,
});
