import {
  isNavigationFailure,
  type LocationQuery,
  NavigationFailureType,
  type RouteLocationNormalized,
  type RouteLocationRaw,
} from "vue-router";
import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { appRouter } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { CacheService } from "@/common/cache/cache.service";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import { ActiveDirectoryService } from "@/common/sign-in/active-directory.service";
import { openUserProfile } from "@/common/users/open-user-profile";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { addressOf } from "@/ui/navigation/address";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { sayNotSignedIn } from "@/ui/navigation/not-signed-in";
import { PLACES } from "@/ui/navigation/places";
import { signOutForLink } from "@/ui/navigation/sign-out-for-link";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { firstState } from "./first-state";
import { linkRules } from "./link-rules";

/** Where an address leads instead; true opens the screen of the address, false leaves all as it is. */
type Outcome = RouteLocationRaw | boolean;

type Rule = (query: Partial<Record<string, string>>, from: RouteLocationNormalized) => Outcome;

const rules: Partial<Record<string, Rule>> = {
  "/": firstState,
  "/publiclink": openPublicLink,
  "/start_chat": ({ userId }, from) =>
    userId ? addressOf("home.main.group.messages", { userId }) : stay(from),
  "/user-profile": ({ userId }, from) => {
    if (userId) {
      inject(VlUpdateService).afterStartup(() => void showProfile(userId));
    }
    return stay(from);
  },
  "/edit_location": ({ mapId, entryId }, from) => {
    if (!mapId || !entryId) return stay(from);
    return addressOf("home.main.app.map", { mapId, editedEntryId: entryId });
  },
};

/** Settles when the company is there that the last address has named. */
let companyChange: Promise<unknown> = Promise.resolve();

/** Only the last link counts of those that come before the first screen stands. */
let dropFormerLink = () => {};

/**
 * Reads an address before its screen opens: links in mails, from other apps and from older versions
 * of this one lead to more than the screens' own addresses.
 */
export function applyUrlRules(
  to: RouteLocationNormalized,
  from: RouteLocationNormalized,
  isReturn = false,
): Outcome {
  const tenantKey = one(to.query, "tenantKey") ?? one(to.query, "t");
  if (tenantKey) {
    const corrected = applyTenantKey(tenantKey, to, from, isReturn);
    if (corrected !== true) return corrected;
  }
  const rule = rules[to.path];
  if (rule) return rule(single(to.query), from);
  const link = linkRules[to.path];
  if (link) return follow(() => link(single(to.query)));
  return to.matched.length > 0 || notFound(to);
}

/** Whoever is sent the address of a page finds it in the same company. */
export function nameCompany(to: RouteLocationNormalized): Outcome {
  const { serverTenantKey } = BASE_CONFIG.settings;
  const isOfCompany = /^(home|public|app-admin)\./.test(String(to.name));
  if (!isOfCompany || !serverTenantKey || to.query.tenantKey) return true;
  return withTenantKey(to, serverTenantKey);
}

/** An invitation from another company leads there. Any other address keeps to the present one. */
function applyTenantKey(
  key: string,
  to: RouteLocationNormalized,
  from: RouteLocationNormalized,
  isReturn: boolean,
): Outcome {
  const currentKey = BASE_CONFIG.settings.serverTenantKey;
  if (key === currentKey) return true;
  const isInvitation = to.path.startsWith("/external/");
  if (inject(UserService).signedIn()) {
    // Whoever has changed companies finds the former one in the browser's history.
    if (isReturn) return withTenantKey(to, currentKey);
    const isOpen = isInvitation || BASE_CONFIG.features.tenantKeyRequired;
    const leave = () => leaveCompany(to, isOpen ? key : currentKey!, isInvitation);
    inject(VlUpdateService).afterStartup(() => void leave());
    return stay(from);
  }
  const nextKey = isInvitation ? key : (currentKey ?? key);
  companyChange = loadTenant(nextKey);
  if (nextKey === key) return true;
  setTimeout(() => inject(CacheService).clearCache(), 100);
  return withTenantKey(to, nextKey);
}

/** Follows the link once more when somebody is sure that he wants to sign out for it. */
async function leaveCompany(
  to: RouteLocationNormalized,
  nextKey: string,
  keepsCompanyAccount: boolean,
): Promise<void> {
  if (!(await signOutForLink({ keepsCompanyAccount }))) return;
  await loadTenant(nextKey);
  await appRouter.push(withTenantKey(to, nextKey) as RouteLocationRaw);
}

function withTenantKey({ path, query }: RouteLocationNormalized, key: string | null): Outcome {
  return { path, query: { ...query, t: undefined, tenantKey: key ?? undefined } };
}

async function loadTenant(key: string): Promise<void> {
  // The service has said what went wrong, and keeps to the former company.
  await inject(TenantConfigurationService)
    .getTenantPropertiesFromServerViaTenantKey(key, true)
    .catch(() => undefined);
}

/**
 * Leads to the first screen and, when that stands, to what the link is about: neither the address nor
 * the browser's history keeps the codes of links.
 */
function follow(open: () => unknown): Outcome {
  dropFormerLink();
  const stopWaiting = appRouter.afterEach((_to, _from, failure) => {
    // Whoever is on the first screen already has arrived, too.
    const wasThere = isNavigationFailure(failure, NavigationFailureType.duplicated);
    if (failure && !wasThere) return;
    stopWaiting();
    dropFormerLink = inject(VlUpdateService).afterStartup(() => void companyChange.then(open));
  });
  dropFormerLink = stopWaiting;
  return firstState();
}

/**
 * Shows a channel with the article that the address names. Colleagues who don't have the channel read the
 * article over their start page.
 */
function openPublicLink({ channelId, articleId }: Parameters<Rule>[0]): Outcome {
  if (!channelId) return firstState();
  const named = { channelId, articleId };
  if (!inject(UserService).signedIn()) return addressOf("public.main.overview", named);
  appEvents.emit("close-all-modals");
  const navigation = inject(NavigationService);
  if (articleId && !inject(ChannelCacheService).existsCachedChannel(channelId)) {
    navigation.enterHome();
    return addressOf(PLACES.dashboard.state, named);
  }
  navigation.navigateToChannelInternal(channelId);
  return addressOf("home.main.content", named);
}

async function showProfile(userId: string): Promise<void> {
  if (inject(UserService).signedIn()) await openUserProfile(userId);
  else await sayNotSignedIn(() => openUserProfile(userId));
}

/** Whoever is in the app already remains where he is. */
function stay(from: RouteLocationNormalized): Outcome {
  return from.matched.length > 0 ? false : firstState();
}

function notFound({ path }: RouteLocationNormalized): Outcome {
  // So the company's identity provider answers. That is no wrong address, and may hold a secret.
  if (/\b(access_token|error)=/.test(path)) {
    void inject(ActiveDirectoryService).handleOauth2Callback(location.href);
    return firstState();
  }
  vlRemoteLogger.error(
    `AppConfig, _handleOauth2CallbackOrShowViewNotFound: URL not found, url: ${path}`,
  );
  void inject(NotificationFactory).error(
    t("appconfig.notification.body.url_not_found"),
    t("appconfig.notification.title.url_not_found"),
  );
  return firstState();
}

function one(query: LocationQuery, name: string): string | undefined {
  return [query[name]].flat()[0] ?? undefined;
}

function single(query: LocationQuery): Partial<Record<string, string>> {
  return Object.fromEntries(Object.keys(query).map((name) => [name, one(query, name)]));
}
