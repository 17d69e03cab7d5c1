import { appRouter, isUnderway } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { VlLocalSettings } from "@/base/storage/vl-local-settings";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { wait } from "@/base/utils/wait";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/** Stores and mails link to these screens, which need no company to be read. */
const STANDS_ALONE = /^(show_legal_.*|delete-account|download)$/;

/** How long a back end that did not answer is left alone. */
const RETRY_DELAY = 10_000;

/** Shows the company as it was last seen, and asks for its record anew when the start is over. */
export function showTenant(): void {
  const tenant = inject(TenantConfigurationService);
  const lastUsed = inject(VlLocalSettings).getLastUsedTenantProperties();
  if (!lastUsed) {
    void loadTenant();
    return;
  }
  const { serverAppKey, serverTenantKey } = BASE_CONFIG.settings;
  // An invitation may have led to another company than that of the build, and somebody signed in there.
  const ownKey = inject(UserService).signedIn() ? null : serverTenantKey;
  const keys = BASE_CONFIG.features.tenantKeyRequired
    ? {}
    : { appKey: serverAppKey, tenantKey: ownKey ?? lastUsed.tenantKey };
  tenant.overwriteTenantPropertiesWithCachedTenantProperties({ ...lastUsed, ...keys });
  inject(VlUpdateService).afterStartup(() => void loadTenant());
}

/** Without a company of its own, the app shows the one that its address names, or asks for one. */
async function loadTenant(): Promise<void> {
  const ownKey = BASE_CONFIG.settings.serverTenantKey;
  const key = ownKey ?? keyInAddress();
  if (!key) return askForCompany();
  const tenant = inject(TenantConfigurationService);
  try {
    const { tenantKey } = await tenant.getTenantPropertiesFromServerViaTenantKey(key);
    if (ownKey) await writeIntoAddress(tenantKey);
    else await showWaysIn(tenantKey);
  } catch (error) {
    const errors = inject(ServerErrorService);
    if (errors.notFound(error) && BASE_CONFIG.features.tenantKeyRequired) await askForCompany();
    const status = errors.getStatusCode(error) ?? 0;
    const isRefused = status >= 400 && status < 500;
    if (isRefused) return;
    // Without a record, even whoever signs in finds no part of the app.
    await wait(RETRY_DELAY);
    if (!tenant.getTenantProperties().tenantKey) await loadTenant();
  }
}

async function askForCompany(): Promise<void> {
  await appRouter.isReady();
  const name = String(appRouter.currentRoute.value.name);
  if (!STANDS_ALONE.test(name)) await appRouter.push({ name: "start" });
}

/** Whoever came for a page of the company, such as its legal documents, stays there. */
async function showWaysIn(tenantKey: string): Promise<void> {
  await appRouter.isReady();
  const isAsked = appRouter.currentRoute.value.name === "start";
  if (isAsked) await appRouter.push({ name: "switch", query: { tenantKey } });
}

function keyInAddress(): string | null {
  const query = new URLSearchParams(location.hash.split("?")[1]);
  // Links in text messages have the short name.
  return query.get("tenantKey") ?? query.get("t");
}

/** Whoever copies the address gives the company away with it. */
async function writeIntoAddress(tenantKey: string): Promise<void> {
  await appRouter.isReady();
  // A link that leads on from the first screen sets out at the same moment.
  await wait(0);
  const { path, query, fullPath } = appRouter.currentRoute.value;
  // A change of the address would stop somebody who is on the way to another screen, or about to set out.
  const hasLeft = appRouter.resolve(location.hash.slice(1) || "/").fullPath !== fullPath;
  if (!isUnderway() && !hasLeft) await appRouter.replace({ path, query: { ...query, tenantKey } });
}
