import type { Page } from "playwright-core";

interface PageOfParts {
  callPart(part: string, name: string, parameters: unknown[]): unknown;
}

/** Calls a function of one of the files in `parts`, in the page that holds them. */
export function callPart(
  page: Page,
  part: string,
  name: string,
  ...parameters: unknown[]
): Promise<number> {
  return page.evaluate(
    async ({ part, name, parameters }) =>
      (await (window as unknown as PageOfParts).callPart(part, name, parameters)) as number,
    { part, name, parameters },
  );
}
