import { t } from "@/base/language/texts";
import { restrictionsOf, unite } from "@/common/users/restriction";
import { UserCacheService } from "@/common/users/user-cache.service";
import { loadUserVisibility } from "@/common/users/user-visibility";
import {
  deletedUser,
  type SmallProfile,
  specialUser,
  type UserWrapper,
} from "@/common/users/user-wrapper";
import { inject } from "@/registry";
import type { Group } from "./group";

/** Everybody who is named as a member. Those of user groups are more. */
export function memberIdsOf(group: Group): string[] {
  return [...new Set(unite(restrictionsOf(group)).userIds)];
}

/** Those after whom chats are named, and who have created groups. One request loads them for all. */
export class GroupPeople {
  private readonly users = inject(UserCacheService);
  /** The back end no longer knows them. */
  private readonly left = new Set<string>();

  private hasFailed = false;

  get textInPlaceOfNames(): string {
    return this.hasFailed ? t("common.label.loading_error") : t("common.text.loading");
  }

  /** Answers nothing while the person is still to be loaded. */
  find(userId: string): SmallProfile | undefined {
    const known = this.users.plainUsers[userId] ?? specialUser(userId);
    if (known) return known.smallProfile;
    return this.left.has(userId) ? deletedUser(userId).smallProfile : undefined;
  }

  /** Answers whether somebody is known now who was not the last time. */
  async load(groups: readonly Group[]): Promise<boolean> {
    const ids = groups.flatMap((group) => [
      ...(group.rapid ? memberIdsOf(group) : []),
      ...(group.createdBy ? [group.createdBy] : []),
    ]);
    const userIds = [...new Set(ids)].filter((id) => !this.find(id));
    // Those who could not be loaded may have come with another list meanwhile.
    const { hasFailed } = this;
    this.hasFailed = false;
    if (userIds.length === 0) return hasFailed;
    for (const { user, smallProfile } of await this.loadAll(userIds)) {
      if (smallProfile.deleted) this.left.add(user.id);
      // Whoever is asked for by id stays known.
      else void this.users.getUser(user.id);
    }
    return true;
  }

  private async loadAll(userIds: string[]): Promise<UserWrapper[]> {
    try {
      return await loadUserVisibility([{ userIds }], { addMissingAsDeleted: true });
    } catch (error) {
      this.hasFailed = true;
      throw error;
    }
  }
}
