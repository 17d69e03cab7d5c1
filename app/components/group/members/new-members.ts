import type { BadgeValue } from "@/common/badges/badge";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { Live } from "@/live";
import { inject } from "@/registry";

/** Who has joined a group since the person has looked last. They stay while the person is in the group. */
export class NewMembers extends Live {
  list: BadgeValue[] = [];
  private groupId?: string;

  /** Seen is seen: nobody is new the next time. Answers all whose names are to show. */
  look(wrapper: GroupWrapper): string[] {
    if (wrapper.group.id !== this.groupId) {
      this.groupId = wrapper.group.id;
      this.list = [];
    }
    const joined = wrapper.badgesFromServer?.memberNew?.values ?? [];
    for (const value of joined) {
      if (!this.list.some(({ id }) => id === value.id)) this.list.push({ ...value });
    }
    const badges = inject(BadgeResetService);
    if (wrapper.badges?.memberSum) {
      void badges.resetBadgeMemberNew(wrapper);
      void badges.resetBadgeMemberAdminNew(wrapper);
    }
    return this.list.flatMap(({ id, originatorUserId }) => [id, originatorUserId ?? []]).flat();
  }
}
