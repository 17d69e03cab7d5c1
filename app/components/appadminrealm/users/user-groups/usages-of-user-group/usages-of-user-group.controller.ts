import type { TextKey } from "@/base/language/texts";
import { LatestQuestion } from "@/base/requests/latest-question";
import type { UserGroup } from "@/common/users/user-group";
import { Live } from "@/live";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import {
  type Usage,
  type UsageKind,
  UsagesOfUserGroupService,
} from "../usages-of-user-group.service";

/** What a user group is used for, each with the way to change it. */
export class UsagesOfUserGroupController extends DialogController<{ userGroup: UserGroup }> {
  readonly kinds = inject(UsagesOfUserGroupService).kinds.map(
    (kind) => new FoundUsages(kind, this.parameters.userGroup.id),
  );

  constructor(parameters: { userGroup: UserGroup }, closeModal: () => void) {
    super(parameters, closeModal);
    this.untilEnd(() => this.kinds.forEach(({ loading }) => loading.drop()));
    for (const kind of this.kinds) void kind.load();
  }

  /** What could not be loaded may be in use. */
  get isUnused(): boolean {
    return this.kinds.every(({ usages, loading }) => !loading.hasFailed && usages?.length === 0);
  }
}

/** The usages of one kind. */
class FoundUsages extends Live {
  readonly loading = new LatestQuestion();
  /** Unknown before the first answer. */
  usages?: Usage[];

  constructor(
    private readonly kind: UsageKind,
    private readonly userGroupId: string,
  ) {
    super();
  }

  /** Without a usage, a heading only stands there as long as there could be some. */
  get headings(): TextKey[] {
    const { usages } = this;
    if (this.loading.hasFailed) return this.kind.headings.slice(0, 1);
    if (!usages) return this.kind.headings;
    return this.kind.headings.filter((name) => usages.some(({ heading }) => heading === name));
  }

  async load(): Promise<void> {
    const find = () => inject(UsagesOfUserGroupService).find(this.kind, this.userGroupId);
    this.usages = (await this.loading.ask(find)) ?? this.usages;
  }

  async edit(usage: Usage): Promise<void> {
    if (await usage.edit()) await this.load();
  }
}
