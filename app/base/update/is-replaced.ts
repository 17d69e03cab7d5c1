import { Config } from "@/config";

/** A screen may miss twenty files at once. */
let comparison: ReturnType<typeof compare> | undefined;

/** Whether another version is served by now. Without an answer, nobody knows. */
export function isReplaced(): Promise<boolean | undefined> {
  return (comparison ??= compare().finally(() => (comparison = undefined)));
}

/** Two versions may have the same number, but the names of their files say what these hold. */
async function compare(): Promise<boolean | undefined> {
  const code = document.querySelector("script[type=module][src]")?.getAttribute("src");
  if (!Config.IsBuildTargetBrowser || !code) return false;
  try {
    const page = await fetch(location.pathname, { cache: "no-store" });
    return page.ok ? !(await page.text()).includes(code) : undefined;
  } catch {
    return undefined;
  }
}
