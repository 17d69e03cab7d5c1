/*
 * Logs a demo user in through the app's own HTTP client, then turns on four features in the
 * properties that the tenant service hands out. While someone is signed in, a further call returns
 * at once, whatever username it names.
 */
import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { wait } from "@/base/utils/wait";
import { inject } from "@/registry";
import { DEMO_PASSWORD } from "../../demo/password";

/** For pieces that need the demo's back end. */
export async function signIn(username = "anna@corvane.example"): Promise<void> {
  if (inject(UserService).signedIn()) return;
  const http = inject(HttpClient);
  // Set before the login is posted; it stays among the client's defaults afterwards.
  http.defaultHeaders["X-TENANT-KEY"] = "corvane";
  await http.post(`${BaseUrl.authentication}login`, { username, password: DEMO_PASSWORD });
  const offered = {
    groupEnabled: true,
    rapidGroupEnabled: true,
    taskEnabled: true,
    aiEnabled: true,
  };
  Object.assign(inject(TenantConfigurationService).getTenantProperties(), offered);
  // The caches begin anew a moment later.
  await wait(100);
}
