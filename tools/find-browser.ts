import { spawnSync } from "node:child_process";
import { accessSync, constants } from "node:fs";
import { delimiter, join } from "node:path";

/** The browsers for tests: their programs, and Debian's packages with them. */
const BROWSERS = {
  Chromium: {
    programs: [
      "chromium",
      "chromium-browser",
      "google-chrome",
      "google-chrome-stable",
      "chrome",
      "Google Chrome",
    ],
    packages: ["chromium"],
  },
  Firefox: { programs: ["firefox-esr", "firefox"], packages: ["firefox-esr"] },
  WebKit: { programs: ["WebKitWebDriver"], packages: ["webkit2gtk-driver", "xvfb"] },
};

export type BrowserName = keyof typeof BROWSERS;

const ALL = Object.keys(BROWSERS) as BrowserName[];

/** The first on the PATH. */
export function findBrowser(name: BrowserName): string | undefined {
  const folders = (process.env.PATH ?? "").split(delimiter);
  const { programs } = BROWSERS[name];
  return programs.flatMap((file) => folders.map((folder) => join(folder, file))).find(isExecutable);
}

export const missingBrowsers = () => ALL.filter((name) => !findBrowser(name));

/** Debian's packages, where we may. */
export function installBrowsers(names: BrowserName[]): void {
  const packages = names.flatMap((name) => BROWSERS[name].packages);
  if (!packages.length || process.getuid?.() !== 0 || !isExecutable("/usr/bin/apt-get")) return;
  spawnSync("apt-get", ["update"], { stdio: "inherit" });
  spawnSync("apt-get", ["install", "-y", ...packages], { stdio: "inherit" });
}

/** The one that CHROMIUM names, or the first on the PATH. Where there is none, it is installed if we may. */
export function requireChromium(): string {
  const present = process.env.CHROMIUM ?? findBrowser("Chromium");
  if (present) return present;
  installBrowsers(["Chromium"]);
  const installed = findBrowser("Chromium");
  if (installed) return installed;
  throw new Error("Install Chromium or Chrome, or name its program in CHROMIUM.");
}

function isExecutable(file: string): boolean {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
