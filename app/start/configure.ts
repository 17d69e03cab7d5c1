/*
 * Sets up error reports, routes, the platform and requests by handing four steps to `runSteps`,
 * which reports a failing one and goes on with the rest. `detectPlatform` has to come before
 * `prepareRequests`, which copies the platform's name into a header.
 */
import { errorReports } from "@/base/log/error-reports";
import { errorInterceptor } from "@/base/requests/error.hook";
import { HttpClient } from "@/base/requests/http-client";
import { timeoutHttpIntercept } from "@/base/requests/timeout.hook";
import { tokenAuthInterceptor } from "@/base/requests/token.hook";
import { BASE_CONFIG, Config, ENV } from "@/config";
import { detectPlatform } from "@/device/detect-platform";
import { inject } from "@/registry";
import { installRoutes } from "@/routes/install-routes";
import { runSteps } from "./run-steps";

/** What has to stand before the first service does its work, in this order. */
export function configure(): void {
  runSteps({ tagErrorReports, installRoutes, detectPlatform, prepareRequests });
}

function tagErrorReports(): void {
  // Without remote logging no tags are set, and `errorReportInitialized` is left as it is.
  if (!BASE_CONFIG.switches.enableRemoteErrorLogging) return;
  const { serverAppKey, serverTenantKey } = BASE_CONFIG.settings;
  errorReports.setTags({ env: ENV.name, tenant: `${serverAppKey}_${serverTenantKey}` });
  Config.errorReportInitialized = true;
}

function prepareRequests(): void {
  const http = inject(HttpClient);
  const { serverAppKey, serverTenantKey } = BASE_CONFIG.settings;
  // The values are copied once, so later changes to `Config` do not reach these headers. A tenant
  // key of null becomes undefined.
  Object.assign(http.defaultHeaders, {
    "X-APP-KEY": serverAppKey,
    "X-TENANT-KEY": serverTenantKey ?? undefined,
    "X-OS": Config.OS.platformName,
    "X-RELEASE": Config.AppVersion,
  });
  http.install(timeoutHttpIntercept, errorInterceptor, tokenAuthInterceptor);
}
