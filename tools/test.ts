import { spawn } from "node:child_process";
import { readFileSync, rmSync } from "node:fs";
import { installBrowsers, missingBrowsers, requireChromium } from "./find-browser";

/** Runs every check of the project. What does not need the builds runs beside them. */
interface Check {
  name: string;
  command: string[];
}

interface Result {
  title: string;
  status: "passed" | "failed" | "skipped";
  /** What went wrong in each try. */
  failureMessages: string[];
}

const REPORTS = { unit: ".cache/unit.json", browser: ".cache/browser.json" };

const first: Check[] = [
  { name: "format", command: ["prettier", "--check", "--log-level", "warn", "."] },
  { name: "lint", command: ["eslint", "--max-warnings", "0", "."] },
  { name: "types", command: ["vue-tsc", "--noEmit"] },
  { name: "unit tests", command: vitest("unit") },
  { name: "browser build", command: ["vite", "build", "--logLevel", "warn"] },
  { name: "device build", command: ["vite", "build", "--mode", "device", "--logLevel", "warn"] },
];
// More browsers at once only wait for each other.
const second: Check[] = [
  { name: "browser tests", command: [...vitest("browser"), "--maxWorkers=4", "--retry=1"] },
];

installBrowsers(missingBrowsers());
process.env.CHROMIUM = requireChromium();
for (const name of missingBrowsers()) {
  if (name !== "Chromium")
    console.log(`There is no ${name} here: what is tried in it is left out.`);
}
// Tests that do not run this time would be counted with their last results.
for (const report of Object.values(REPORTS)) rmSync(report, { force: true });
const isFine = (await runAll(first)) && (await runAll(second));

const results = Object.values(REPORTS).flatMap(readResults);
// A test that fails now and then is a fault, too, but no reason to hold everything up.
for (const { title, status, failureMessages } of results) {
  if (status !== "passed" || !failureMessages.length) continue;
  console.log(`\nPassed only the second time: ${title}\n${failureMessages[0]}`);
}
const count = (status: Result["status"]) => results.filter((one) => one.status === status).length;
console.log(`\n${count("passed")} passed, ${count("failed")} failed`);
process.exit(isFine ? 0 : 1);

function vitest(project: keyof typeof REPORTS): string[] {
  const report = `--outputFile.json=${REPORTS[project]}`;
  return ["vitest", "run", "--project", project, "--reporter=default", "--reporter=json", report];
}

async function runAll(checks: Check[]): Promise<boolean> {
  return (await Promise.all(checks.map(run))).every(Boolean);
}

/** Prints what a check says only when it fails, so that the reason stands out. */
function run({ name, command }: Check): Promise<boolean> {
  const start = Date.now();
  return new Promise((resolve) => {
    const child = spawn("npx", ["--no-install", ...command], { env: process.env });
    let output = "";
    child.stdout.on("data", (text) => (output += text));
    child.stderr.on("data", (text) => (output += text));
    child.on("close", (code) => {
      const seconds = ((Date.now() - start) / 1000).toFixed(1);
      console.log(`${code === 0 ? "✓" : "✗"} ${name} (${seconds} s)`);
      if (code !== 0) console.log(output);
      resolve(code === 0);
    });
  });
}

function readResults(report: string): Result[] {
  try {
    const { testResults } = JSON.parse(readFileSync(report, "utf8"));
    return testResults.flatMap((file: { assertionResults: Result[] }) => file.assertionResults);
  } catch {
    return [];
  }
}
