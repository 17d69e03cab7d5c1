/*
 * Connects the group cache to push notifications, update messages and app events. Depending on the
 * news, it reloads the whole list, refreshes one group, removes one, or only derives the shown
 * values again. The listeners are registered on each call and nothing is handed back to remove
 * them, so a second call would register them twice.
 */
import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { ActiveItems } from "@/base/router/active-items";
import { appRouter } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import type { GroupCacheService } from "./group-cache.service";

/** How much the clocks of the back end and this device may differ. */
const CLOCK_TOLERANCE = 1000;

/** Keeps the groups as they are, by what the rest of the app hears of them. */
export function followGroupNews(groups: GroupCacheService): void {
  const update = inject(VlUpdateService);
  const activeItems = inject(ActiveItems);
  const reload = () => groups.reload();

  update.onPushNotification({
    async onNew({ type, groupId }) {
      if (type === "GROUP_INVITATION" || type === "GROUP_INVITATION_REMINDER") {
        await groups.loadGroups();
      }
      // The chat of the group that is open says so itself.
      if (type === "GROUP_TRASHED" && groupId && groupId !== activeItems.groupId) {
        groups.remove(groupId);
      }
    },
  });
  // While a load is under way, no further one is started for a new group.
  update.onNewGroup(() => {
    if (!groups.isLoading) reload();
  });
  update.onChangedMember(({ groupId, memberId }) => {
    if (!groups.existsCachedGroup(groupId)) return;
    // A change to the person's own membership reloads the whole list; one to somebody else's
    // concerns just this group.
    if (memberId === inject(UserService).getUserId()) reload();
    else void refresh(groups, groupId);
  });

  appEvents.on("update:members-changed", ({ groupId, creationDate = Infinity }) => {
    if (!groups.existsCachedGroup(groupId)) return;
    // An event dated 10,000 is skipped only if the group is known since 11,000, so a slightly
    // wrong clock costs one request too many rather than a missed change. An event without a date
    // stays at Infinity.
    if (groups.isKnownSince(groupId, creationDate + CLOCK_TOLERANCE)) return;
    void refresh(groups, groupId);
    appEvents.emit("refresh-badges");
  });
  appEvents.on("update:current-user-is-owner-now", reload);
  for (const end of [
    "update:current-user-was-removed-from-group",
    "update:group-was-trashed",
  ] as const) {
    appEvents.on(end, ({ groupId }) => {
      // The notice is only for somebody who has that group open; the removal and the reload happen
      // either way.
      if (groupId === activeItems.groupId) {
        inject(NotificationFactory).info(t("group.notification.not_available"));
      }
      groups.remove(groupId);
      reload();
    });
  }

  // Who writes to somebody sees whether he is there.
  appEvents.on("groups:change-group", ({ newActiveGroupWrapper: { otherPersonUserId } }) => {
    if (!otherPersonUserId) return;
    inject(UserCacheService)
      .refreshUser(otherPersonUserId)
      .catch(() => undefined);
  });

  // The chats with that person change too.
  for (const change of ["user:deleted", "user:blocked"] as const) {
    appEvents.on(change, ({ userId }) => {
      reload();
      // Leaves the page only if the open chat is the one with that person.
      if (groups.activeGroupWrapper?.otherPersonUserId !== userId) return;
      appEvents.emit("close-all-modals");
      void appRouter.push("/");
    });
  }
  // Names of people are copied into the wrappers, and colours depend on dark mode. Neither change
  // touches the group records, so deriving again is enough and nothing is loaded.
  appEvents.on("user:updated", () => groups.deriveAgain());
  appEvents.on("tenant:dark-mode-changed", () => groups.deriveAgain());
}

/**
 * Catches and logs a failure itself, which is why callers can drop the promise with `void`. The
 * cached group is then not refreshed.
 */
async function refresh(groups: GroupCacheService, groupId: string): Promise<void> {
  try {
    await groups.getOrLoadGroupWrapper(groupId, true);
  } catch (error) {
    vlRemoteLogger.error("GroupCacheService: Error loading members, list not refreshed!", error);
  }
}
