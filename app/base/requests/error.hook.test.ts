/*
 * Hands failures built in place straight to the error hook, without the client or the token hook,
 * so isOutdated stays false. It checks the text that goes to the reports and the event that
 * follows from status and address.
 */
import { expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { errorReports } from "@/base/log/error-reports";
import { BaseUrl } from "./base-url";
import { errorInterceptor } from "./error.hook";
import { RequestFailure } from "./http-client";

test("a report names the address, and nothing that stands in its query", () => {
  const report = vi.spyOn(errorReports, "sendException").mockImplementation(() => {});
  const url = `${BaseUrl.user}search?name=Ann`;
  errorInterceptor.responseError?.(new RequestFailure(500, "", {}, { method: "GET", url }));
  expect(report).toHaveBeenCalledWith(new Error(`Server error: GET 500 ${BaseUrl.user}search`));
});

test.each([
  { url: `${BaseUrl.group}list`, raises: 1 },
  { url: "https://pictures.example/gone.png", raises: 0 },
])("what is gone from $url tells of a module that is off: $raises", ({ url, raises }) => {
  const deactivated = vi.fn();
  appEvents.on("error:module-deactivated", deactivated);
  // A 410 is reported for either host, as it is not among the expected statuses; only the event
  // depends on whose address it is.
  errorInterceptor.responseError?.(new RequestFailure(410, "", {}, { method: "GET", url }));
  expect(deactivated).toHaveBeenCalledTimes(raises);
});
