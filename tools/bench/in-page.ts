import type { Page } from "playwright-core";

/** Calls a function of one of the modules here inside a page of the app's origin, without the app. */
export function callInPage<T>(
  page: Page,
  module: string,
  name: string,
  ...parameters: unknown[]
): Promise<T> {
  return page.evaluate(
    async ({ module, name, parameters }) => {
      // Holds what a build writes into the code.
      await import("/@vite/env" as string);
      return (await import(`/tools/bench/${module}.ts`))[name](...parameters);
    },
    { module, name, parameters },
  );
}
