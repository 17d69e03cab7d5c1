import type { LocationQuery, RouteLocationNormalized, RouteLocationRaw } from "vue-router";
import { appEvents } from "@/common/events/app-events";
import { vlRemoteLogger } from "@/common/log/remote-logger";
import { t } from "@/common/language/texts";
import { NotificationFactory } from "@/common/notification/notification.factory";
import { UserService } from "@/common/sign-in/user.service";
import { CacheService } from "@/common/storage/cache.service";
import { TenantConfigurationService } from "@/common/tenant/tenant-configuration.service";
import { VlUpdateService } from "@/common/update/vl-update.service";
import { BASE_CONFIG } from "@/config";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { firstState } from "./first-state";

declare module "@/common/events/app-events" {
  interface AppEvents {
    "app-config:edit-location": { mapId: string; entryId: string };
  }
}

/** Where an address leads instead; true lets the screen of the address open. */
type Outcome = RouteLocationRaw | true;

const rules: Record<string, (query: Record<string, string>) => Outcome> = {
  "/": firstState,
  "/publiclink": ({ channelId, articleId }) =>
    inject(UserService).signedIn()
      ? { name: "home.main.content", params: { channelId }, query: { articleId } }
      : { name: "public.main.overview", params: { channelId }, query: { articleId } },
  "/user-profile": ({ userId }) => {
    if (userId) afterStartup(() => showProfile(userId));
    return home();
  },
  "/edit_location": ({ mapId, entryId }) => {
    if (!mapId || !entryId) return home();
    appEvents.emit("app-config:edit-location", { mapId, entryId });
    return { name: "home.main.app.map", params: { mapId } };
  },
};

/**
 * Reads an address before its screen opens: links in mails, from other apps and from older versions
 * of this one lead to more than the screens' own addresses.
 */
export function applyUrlRules(to: RouteLocationNormalized, from: RouteLocationNormalized): Outcome {
  const tenantKey = one(to.query, "tenantKey") ?? one(to.query, "t");
  if (tenantKey) {
    const corrected = applyTenantKey(tenantKey, to);
    if (corrected !== true) return corrected;
  }
  const rule = rules[to.path];
  if (rule) return rule(single(to.query));
  return to.matched.length > 0 ? true : notFound(to, from);
}

/** A link to another company may not take anybody out of the present one without a word. */
function applyTenantKey(key: string, to: RouteLocationNormalized): Outcome {
  const currentKey = BASE_CONFIG.settings.serverTenantKey;
  if (key === currentKey) return true;
  const user = inject(UserService);
  if (user.signedIn()) {
    void user.signOut();
    if (currentKey) loadTenant(currentKey);
    return true;
  }
  if (!currentKey || to.path.startsWith("/external/")) {
    loadTenant(key);
    return true;
  }
  setTimeout(() => inject(CacheService).clearCache(), 100);
  loadTenant(currentKey);
  return { path: to.path, query: { ...to.query, t: undefined, tenantKey: currentKey } };
}

function loadTenant(key: string): void {
  inject(TenantConfigurationService)
    .getTenantPropertiesFromServerViaTenantKey(key, true)
    .catch(() => undefined);
}

function notFound(to: RouteLocationNormalized, from: RouteLocationNormalized): Outcome {
  vlRemoteLogger.error(`AppConfig: URL not found, url: ${to.path}`);
  void inject(NotificationFactory).error(
    t("appconfig.notification.body.url_not_found"),
    t("appconfig.notification.title.url_not_found"),
  );
  return from.matched.length > 0 ? home() : firstState();
}

function home(): RouteLocationRaw {
  return inject(UserService).signedIn() ? { name: "home.main.app.dashboard" } : firstState();
}

function afterStartup(work: () => void): void {
  inject(VlUpdateService).afterStartup("app-config-handle-user-id", work);
}

async function showProfile(userId: string): Promise<void> {
  try {
    await inject(VlModalService).showUserProfile({ userId, modalId: "modal-userprofile" });
  } catch {
    void inject(NotificationFactory).unexpectedError();
  }
}

function one(query: LocationQuery, name: string): string | undefined {
  return [query[name]].flat()[0] ?? undefined;
}

function single(query: LocationQuery): Record<string, string> {
  return Object.fromEntries(Object.keys(query).map((name) => [name, one(query, name) ?? ""]));
}
