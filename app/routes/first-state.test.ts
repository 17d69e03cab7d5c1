/*
 * Checks that firstState clears caches left by an older version, and which screen signedOutHome
 * names. The stored versions, the build target and the two services are replaced for each row, so
 * one row's state does not decide the next.
 */
import { expect, test, vi } from "vitest";
import { UserService } from "@/base/session/user.service";
import { liveData } from "@/base/storage/stored-entry";
import { CacheService } from "@/common/cache/cache.service";
import { BASE_CONFIG, Config } from "@/config";
import { provide } from "@/registry";
import { firstState, signedOutHome } from "./first-state";

/**
 * A timer fires after the pending promise callbacks, so by then renewCaches has awaited clearCache
 * and stored the versions if it succeeded.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

test.each([
  { build: "browser", stored: ["3.0", "1.0"], clears: false },
  { build: "browser", stored: ["2.9", "1.0"], clears: true },
  { build: "browser", stored: ["3.0", undefined], clears: true },
  { build: "device", stored: ["3.0", undefined], clears: false },
])("$build build after the versions $stored: clears the caches $clears", async (start) => {
  vi.spyOn(Config, "IsBuildTargetBrowser", "get").mockReturnValue(start.build === "browser");
  const [currentCacheVersion, currentBrowserCacheVersion] = start.stored;
  Object.assign(liveData, { currentCacheVersion, currentBrowserCacheVersion });
  // Fails once, then succeeds: an outdated row clears on the first and second call and not on the
  // third, which makes 2.
  const clearCache = vi.fn().mockResolvedValueOnce(false).mockResolvedValue(true);
  provide(CacheService, { clearCache });
  provide(UserService, { signedIn: () => true });

  firstState();
  await settled();
  expect(clearCache).toHaveBeenCalledTimes(start.clears ? 1 : 0);
  // The first clearing has failed: the old data still counts as old.
  firstState();
  await settled();
  firstState();
  expect(clearCache).toHaveBeenCalledTimes(start.clears ? 2 : 0);
});

// The first row has both switches on and still expects "start": tenantKeyRequired is asked before
// enablePublicArea.
test.each([
  { tenantKeyRequired: true, enablePublicArea: true, name: "start" },
  { tenantKeyRequired: false, enablePublicArea: true, name: "public.main.start" },
  { tenantKeyRequired: false, enablePublicArea: false, name: "switch" },
])("signed out, the build decides on the first screen: $name", (build) => {
  vi.spyOn(BASE_CONFIG.features, "tenantKeyRequired", "get").mockReturnValue(
    build.tenantKeyRequired,
  );
  vi.spyOn(BASE_CONFIG.switches, "enablePublicArea", "get").mockReturnValue(build.enablePublicArea);
  expect(signedOutHome()).toEqual({ name: build.name });
});
