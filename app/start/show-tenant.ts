import { FontService } from "@/common/fonts/font.service";
import { appRouter } from "@/common/navigation/app-router";
import { ServerErrorService } from "@/common/requests/server-error.service";
import { UserService } from "@/common/sign-in/user.service";
import { VlLocalSettings } from "@/common/storage/local-settings.service";
import { TenantConfigurationService } from "@/common/tenant/tenant-configuration.service";
import { wait } from "@/common/update/delayed-calls";
import { VlUpdateService } from "@/common/update/vl-update.service";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";

/** How long the app waits before it asks again for a company of which it knows nothing yet. */
const FIRST_RETRY = 5000;
const LONGEST_RETRY = 60_000;

/** Stores and mails link to these pages, which need no company to be read. */
const STANDS_ALONE = /^(show_legal_.*|delete-account|download)$/;

let isMoving = false;

/** Shows the company as it was last seen, and asks for its record anew when the start is over. */
export function showTenant(): void {
  appRouter.beforeEach(() => void (isMoving = true));
  appRouter.afterEach(() => void (isMoving = false));
  const tenant = inject(TenantConfigurationService);
  const lastUsed = inject(VlLocalSettings).getLastUsedTenantProperties();
  if (!lastUsed) {
    if (BASE_CONFIG.features.tenantKeyRequired) applyDefaultFonts();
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
  inject(VlUpdateService).afterStartup("update-tenant-properties", () => void loadTenant());
}

/** Nobody knows yet whose fonts are to follow. */
function applyDefaultFonts(): void {
  const fonts = inject(FontService);
  fonts.applyDefaultFont();
  fonts.applyHeadingFont();
  fonts.applyHeadingFontVariant();
}

/** Without a company of its own, the app shows the one that its address names, or asks for one. */
async function loadTenant(): Promise<void> {
  const ownKey = BASE_CONFIG.settings.serverTenantKey;
  const key = ownKey ?? keyInAddress();
  if (!key) return open("start");
  try {
    const tenant = inject(TenantConfigurationService);
    const { tenantKey } = await tenant.getTenantPropertiesFromServerViaTenantKey(key);
    if (ownKey) await writeIntoAddress(tenantKey);
    else await open("switch");
  } catch (error) {
    const isUnknown = inject(ServerErrorService).notFound(error);
    if (!isUnknown) await askAgain(key);
    else if (BASE_CONFIG.features.tenantKeyRequired) await open("start");
  }
}

/** A back end that was down at the first visit must not leave the app without its company. */
async function askAgain(key: string): Promise<void> {
  const tenant = inject(TenantConfigurationService);
  const isKnown = () => Boolean(tenant.getTenantProperties().tenantKey);
  for (let delay = FIRST_RETRY; !isKnown(); delay = Math.min(2 * delay, LONGEST_RETRY)) {
    await wait(delay);
    if (!isKnown()) {
      await tenant.getTenantPropertiesFromServerViaTenantKey(key).catch(() => undefined);
    }
  }
}

/** The router reads the first address before it goes anywhere else. */
async function open(name: "start" | "switch"): Promise<void> {
  await appRouter.isReady();
  if (STANDS_ALONE.test(String(appRouter.currentRoute.value.name))) return;
  await appRouter.push({ name });
}

function keyInAddress(): string | null {
  return new URLSearchParams(location.hash.split("?")[1]).get("tenantKey");
}

/** Whoever copies the address gives the company away with it. */
async function writeIntoAddress(tenantKey: string): Promise<void> {
  await appRouter.isReady();
  // A link that leads on from the first screen sets out at the same moment.
  await wait(0);
  const { path, query } = appRouter.currentRoute.value;
  // A change of the address would stop somebody who is on the way to another screen.
  if (!isMoving) await appRouter.replace({ path, query: { ...query, tenantKey } });
}
