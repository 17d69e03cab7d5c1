import { expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { BaseUrl } from "./base-url";
import { errorInterceptor } from "./error.hook";
import { RequestFailure } from "./http-client";

test.each([
  { url: `${BaseUrl.group}list`, raises: 1 },
  { url: "https://pictures.example/gone.png", raises: 0 },
])("what is gone from $url tells of a module that is off: $raises", ({ url, raises }) => {
  const deactivated = vi.fn();
  appEvents.on("error:module-deactivated", deactivated);
  errorInterceptor.responseError?.(new RequestFailure(410, "", {}, { method: "GET", url }));
  expect(deactivated).toHaveBeenCalledTimes(raises);
});
