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

/** The Chromium that CHROMIUM names, or the first browser on the PATH. */
export function findBrowser(name: BrowserName): string | undefined {
  if (name === "Chromium" && process.env.CHROMIUM) return process.env.CHROMIUM;
  // It shows on no other screen.
  if (name === "WebKit" && !findProgram(["Xvfb"])) return undefined;
  return findProgram(BROWSERS[name].programs);
}

export const missingBrowsers = () => ALL.filter((name) => !findBrowser(name));

/** Debian's packages, where we may. */
export function installBrowsers(names: BrowserName[]): void {
  const packages = names.flatMap((name) => BROWSERS[name].packages);
  if (!packages.length || process.getuid?.() !== 0 || !isExecutable("/usr/bin/apt-get")) return;
  spawnSync("apt-get", ["update"], { stdio: "inherit" });
  spawnSync("apt-get", ["install", "-y", ...packages], { stdio: "inherit" });
}

/** Where there is none, it is installed if we may. */
export function requireChromium(): string {
  const present = findBrowser("Chromium");
  if (present) return present;
  installBrowsers(["Chromium"]);
  const installed = findBrowser("Chromium");
  if (installed) return installed;
  throw new Error("Install Chromium or Chrome, or name its program in CHROMIUM.");
}

function findProgram(names: string[]): string | undefined {
  const folders = (process.env.PATH ?? "").split(delimiter);
  return names.flatMap((file) => folders.map((folder) => join(folder, file))).find(isExecutable);
}

function isExecutable(file: string): boolean {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
