import { markRaw } from "vue";
import { afterSignOut } from "@/base/session/sign-out";
import { UserService } from "@/base/session/user.service";
import { Live } from "@/live";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { GroupCacheService } from "./group-cache.service";
import type { GroupWrapper } from "./group-wrapper";

/** Chats that the person has hidden are in no list, yet their events and notifications name them. */
export class HiddenChatsService extends Live {
  private readonly groups = inject(GroupCacheService);
  private readonly user = inject(UserService);
  /** Without a value, there is no such chat. */
  private chats: Record<string, GroupWrapper | undefined> = {};
  private readonly loads = markRaw(new Map<string, Promise<void>>());

  constructor() {
    super();
    afterSignOut(() => {
      this.chats = {};
      this.loads.clear();
    });
  }

  /** The group or chat with this id. A hidden one is there as soon as it has been loaded. */
  findGroup(groupId: string): GroupWrapper | undefined {
    const known = this.groups.getGroupWrapper(groupId) ?? this.chats[groupId];
    // As long as the list is on its way, nobody knows who is missing in it. After a sign-out, all are.
    const isHidden = this.groups.groupsLoadingState === "groups_loaded" && this.user.signedIn();
    if (!known && isHidden && this.groups.isIncluded) void this.load(groupId);
    return known;
  }

  /** Nobody will find it any more. */
  isGone(groupId: string): boolean {
    return !this.groups.isIncluded || (groupId in this.chats && !this.findGroup(groupId));
  }

  async loadGroup(groupId: string): Promise<GroupWrapper | undefined> {
    if (!this.findGroup(groupId)) await this.load(groupId);
    return this.findGroup(groupId);
  }

  private load(groupId: string): Promise<void> {
    const loading = this.loads.get(groupId) ?? this.ask(groupId);
    this.loads.set(groupId, loading);
    return loading;
  }

  private async ask(groupId: string): Promise<void> {
    try {
      const chat = await this.groups.loadHiddenRapidGroup(groupId);
      // Nobody is named to whoever signs in next.
      if (this.loads.has(groupId)) this.chats[groupId] = chat;
    } catch (error) {
      // Without a line nobody has said that there is none: whoever asks next tries again.
      const { probablyOffline, requestTimeout } = inject(ServerErrorService);
      if (probablyOffline(error) || requestTimeout(error)) this.loads.delete(groupId);
      else if (this.loads.has(groupId)) this.chats[groupId] = undefined;
    }
  }
}
