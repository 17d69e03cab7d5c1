/*
 * Runs the dialog through failed lookups and checks what is said, what is forgotten and that the
 * dialog stays open. Each row of the table picks the way of searching and the answer; both lookups
 * share one stub. The two ways of telling the person write into one list, so a missing message, a
 * wrong one or a second one fails the test.
 */
import { expect, test, vi } from "vitest";
import { RequestFailure } from "@/base/requests/http-client";
import { TenantDataService } from "@/base/tenant/tenant-data.service";
import { SwitchTenantService } from "@/common/sign-in/switch-tenant.service";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { SwitchTenantController } from "./switch-tenant.controller";

const bakery = { tenantKey: "b", tenantName: "bakery", token: "" };

test.each([
  { by: "key", status: 404, forgets: [["b"]], says: "does not exist" },
  { by: "name", status: 404, forgets: [], says: "does not exist" },
  { by: "key", status: 500, forgets: [], says: "report" },
  { by: "name", status: "nothing", forgets: [], says: "report" },
])("a company that answers $status, looked up by $by, leaves the dialog open", async (failure) => {
  // A number as status rejects like a failed request, while the word resolves with an answer that
  // is no tenant record. The second case therefore reaches the error handling through the
  // controller's own check.
  const search = async () => {
    if (typeof failure.status === "string") return "" as never;
    throw new RequestFailure(failure.status, {}, {}, {} as never);
  };
  const [forget, switchTo, closeModal] = [vi.fn(), vi.fn(), vi.fn()];
  const said: string[] = [];
  provide(TenantDataService, {
    getTenantPropertiesFromServerViaTenantKey: search,
    getTenantPropertiesFromServerViaTenantName: search,
  });
  provide(SwitchTenantService, { collectTokens: () => [bakery], forget, switchTo });
  provide(NotificationFactory, { error: async () => void said.push("does not exist") });
  provide(ServerErrorService, {
    notFound: () => failure.status === 404,
    report: () => void said.push("report"),
  });

  const dialog = new SwitchTenantController({}, closeModal);
  // Typed in both cases, though only the search by name reads it; the search by key takes its name
  // from the record.
  dialog.enteredTenantName.type("bakery");
  if (failure.by === "key") await dialog.switchTenantWithKey(bakery);
  else await dialog.switchTenantWithName();
  expect(said).toEqual([failure.says]);
  // Only a stored key answered with 404 is dropped, giving one call with "b". After a 500 the
  // company may still exist, and a typed name has no stored key to drop.
  expect(forget.mock.calls).toEqual(failure.forgets);
  // Neither switching nor closing may have begun, whichever way the search failed.
  expect([switchTo, closeModal].some((spy) => spy.mock.calls.length > 0)).toBe(false);
});
