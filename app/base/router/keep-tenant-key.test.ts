/*
 * Opens one address before the watcher starts and another while it runs, so that its immediate
 * call and its later ones both have to add the company's key, leave a key that is there, and do
 * nothing without a company.
 */
import { afterEach, expect, test, vi } from "vitest";
import { BASE_CONFIG } from "@/config";
import { appRouter } from "./app-router";
import { keepTenantKeyInAddress } from "./keep-tenant-key";

let stop = () => {};
afterEach(() => stop());

test.each([
  { company: "bakery", address: "/page?day=2", becomes: "/page?day=2&tenantKey=bakery" },
  { company: "bakery", address: "/page?tenantKey=other", becomes: "/page?tenantKey=other" },
  { company: null, address: "/page", becomes: "/page" },
])("with $company, $address becomes $becomes, and so does the next one", async (row) => {
  vi.spyOn(BASE_CONFIG.settings, "serverTenantKey", "get").mockReturnValue(row.company);
  appRouter.addRoute({ name: "page", path: "/page", component: {} });
  appRouter.addRoute({ name: "next", path: "/next", component: {} });
  const shown = () => appRouter.currentRoute.value.fullPath;
  await appRouter.push(row.address);
  stop = keepTenantKeyInAddress();
  // The watcher's own `replace` may end later than the push, so the address is asked for until it
  // fits.
  await vi.waitFor(() => expect(shown()).toBe(row.becomes));

  const inNext = (address: string) => address.replace("/page", "/next");
  await appRouter.push(inNext(row.address));
  await vi.waitFor(() => expect(shown()).toBe(inNext(row.becomes)));
});
