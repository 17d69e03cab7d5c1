import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { ActiveItems } from "@/base/router/active-items";
import { appRouter } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { isRecord } from "@/base/storage/noted";
import { storedEntry } from "@/base/storage/stored-entry";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { inject, onceMade } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { PLACES } from "@/ui/navigation/places";
import { NotificationFactory } from "@/ui/notification/notification.factory";

/** Every cache that there ever was, and whether it has missed a clearing. */
const stored = storedEntry<Record<string, boolean>>("missedClearings", { outlivesSignOut: true });

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** Every cache holds new records. What still shows the old ones is out of date. */
    "caches-cleared": void;
  }
}

/**
 * When a cache is cleared. Each turn waits for the promises of the one before: users are there again
 * before groups and whatever else shows users, and groups before the documents in them.
 */
const TURNS = ["files", "users", "groups", "documents"] as const;

/** How a cache begins anew. A promise is waited for; who may load later answers nothing. */
interface Cache {
  name: string;
  turn: (typeof TURNS)[number];
  /** Drops everything and loads it again. */
  clear(): unknown;
  /** Drops only what belongs to one group, and loads it again. */
  clearForGroup?(groupId: string): unknown;
}

/** Wipes what the app has stored of the signed-in person's data, and has it loaded again. */
export class CacheService {
  private readonly update = inject(VlUpdateService);
  private readonly notifications = inject(NotificationFactory);
  private readonly activeItems = inject(ActiveItems);
  private readonly caches: Cache[] = [];

  /** Every cache says here, while it is made, how it is cleared. */
  register(cache: Cache): void {
    this.caches.push(cache);
    const missed = missedClearings();
    if (missed[cache.name]) onceMade(() => void cache.clear());
    missed[cache.name] = false;
  }

  /** Answers whether everything is there again. People have been told either way. */
  async clearCache(): Promise<boolean> {
    // Without a connection, what is dropped would not come back.
    if (!this.update.isOnline()) {
      void this.notifications.offline();
      return false;
    }
    this.notifications.showWithSpinner(t("cacheservice.notification.clear_cache_progress"));
    await new Promise<void>((resolve) => this.update.afterStartup(resolve));
    const { groupId } = this.activeItems;
    if (groupId) this.activeItems.open();
    // Whoever is there already may be about to go on, by a link that has started the app.
    else if (appRouter.currentRoute.value.name !== PLACES.dashboard.state) {
      inject(NavigationService).navigateToHome();
    }
    try {
      // They have emptied themselves at the sign-out, and fill again at the next sign-in.
      if (inject(UserService).signedIn()) await this.inTurns((cache) => cache.clear());
      this.noteMissedClearings();
      appEvents.emit("caches-cleared");
      if (groupId) this.activeItems.open({ groupId });
      this.notifications.success(t("cacheservice.notification.clear_cache_success"));
      return true;
    } catch (error) {
      vlRemoteLogger.error("CacheService: Error clearing cache", error);
      inject(NavigationService).navigateToHome();
      void this.notifications.error(
        t("cacheservice.notification.body.clear_cache_error"),
        t("cacheservice.notification.title.clear_cache_error"),
      );
      return false;
    }
  }

  async clearCacheForGroup(groupId: string): Promise<void> {
    this.notifications.success(t("groupsettings.notification.clear_cache_progress"));
    try {
      await this.inTurns((cache) => cache.clearForGroup?.(groupId));
      this.notifications.success(t("groupsettings.notification.body.clear_cache_success"));
    } catch (error) {
      vlRemoteLogger.error("CacheService: Error clearing cache for group", error);
      void this.notifications.error(
        t("groupsettings.notification.body.clear_cache_error"),
        t("common.notification.title.unexpected_error"),
      );
    }
  }

  private async inTurns(clear: (cache: Cache) => unknown): Promise<void> {
    for (const turn of TURNS) {
      const caches = this.caches.filter((cache) => cache.turn === turn);
      const works = caches.map(async (cache) => clear(cache));
      // A file that stays only takes room.
      await (turn === "files" ? Promise.allSettled(works) : Promise.all(works));
    }
  }

  /** Caches that nobody has used in this run begin anew when they are made. */
  private noteMissedClearings(): void {
    const missed = missedClearings();
    const present = new Set(this.caches.map(({ name }) => name));
    for (const name of Object.keys(missed)) missed[name] = !present.has(name);
  }
}

function missedClearings(): Record<string, boolean> {
  if (!isRecord(stored.value)) stored.value = {};
  return stored.value;
}
