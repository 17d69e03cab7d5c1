import { appEvents } from "@/base/events/app-events";
import { errorReports } from "@/base/log/error-reports";
import { BaseUrl, isOwnBackEnd } from "./base-url";
import { type HttpHook, type RequestFailure, TIMED_OUT } from "./http-client";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** The company has switched off the module that was asked. */
    "error:module-deactivated": void;
    "error:maintenance": void;
    /** Something that was asked for is not, or no longer, for this person. */
    "error:forbidden": RequestFailure;
  }
}

/** Statuses that belong to everyday use. */
const EXPECTED = [TIMED_OUT, 401, 403, 404, 409, 521];

/** The record of a company that is gone is no module: asking for it again would never end. */
export const isOfMissingModule = ({ status, config }: Pick<RequestFailure, "status" | "config">) =>
  status === 410 && isOwnBackEnd(config.url) && !config.url.startsWith(BaseUrl.tenant);

/** Reports failed requests, and tells the app of those that may concern all of it. */
export const errorInterceptor: HttpHook = {
  responseError(failure) {
    const { status, config, isOutdated, message } = failure;
    if (!isOutdated && !EXPECTED.includes(status)) {
      errorReports.sendException(new Error(`Server error: ${message}`));
    }
    // A picture that is gone from another host says nothing of the company's modules.
    if (isOutdated || !isOwnBackEnd(config.url)) return;
    if (isOfMissingModule({ status, config })) appEvents.emit("error:module-deactivated");
    if (status === 521) appEvents.emit("error:maintenance");
    if (status === 403) appEvents.emit("error:forbidden", failure);
  },
};
