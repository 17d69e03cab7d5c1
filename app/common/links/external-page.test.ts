/*
 * Checks how externalPageOf sorts the targets of quick links: refused, in a frame with or without
 * a sandbox, drawn by a network's script, or in a window of its own. Settings and platform are
 * replaced for each case, since the function reads them at every call.
 */
import { expect, test, vi } from "vitest";
import { BASE_CONFIG, Config } from "@/config";
import { externalPageOf } from "./external-page";

/**
 * Written out again instead of imported, so that a changed right in the code makes a test fail.
 */
const RIGHTS = "allow-scripts allow-forms allow-popups allow-popups-to-escape-sandbox";
const SCRIPT = "https://scripts.example/sdk.js";

function withSettings(changes: Partial<typeof BASE_CONFIG.settings>) {
  vi.spyOn(BASE_CONFIG, "settings", "get").mockReturnValue({ ...BASE_CONFIG.settings, ...changes });
}

test.each([
  "javascript:alert(1)",
  "javascript:alert(1)//.pdf",
  "data:text/html,<script>alert(1)</script>",
  "blob:https://app.example/1.pdf",
  "mailto:a@b.example",
  "vlJuicerPrefix/",
  "/relative.pdf",
  "",
])("%s fills no frame and opens no window", (target) => {
  // With a feed host set, the bare feed prefix can be refused only for its empty name.
  withSettings({ socialFeedHostname: "feeds.example" });
  expect(externalPageOf(target)).toBeUndefined();
});

test("pages get a frame with few rights, and those of the app's own host fewer", () => {
  const sandboxOf = (target: string) => {
    const page = externalPageOf(target);
    // Here "none" means a frame without a sandbox; other kinds answer with their own name.
    return page?.kind === "frame" ? (page.sandbox ?? "none") : page?.kind;
  };
  expect(sandboxOf("https://tides.example/a")).toBe(`allow-same-origin ${RIGHTS}`);
  expect(sandboxOf("https://tides.example/a.pdf")).toBe("none");
  // The ending is compared with its case, so .PDF counts as an ordinary page and keeps the
  // sandbox.
  expect(sandboxOf("https://tides.example/a.PDF")).toBe(`allow-same-origin ${RIGHTS}`);
  expect(sandboxOf(`${location.origin}/a`)).toBe(RIGHTS);
  expect(sandboxOf(`${location.origin}/a.pdf`)).toBe("none");
  // On the app's own host only the path counts. The path here is /a, and the .pdf in the query or
  // after the # changes nothing.
  expect(sandboxOf(`${location.origin}/a?.pdf`)).toBe(RIGHTS);
  expect(sandboxOf(`${location.origin}/a#.pdf`)).toBe(RIGHTS);
  expect(sandboxOf("http://tides.example/")).toBe("outside");
});

test("a feed is shown by the service that the build names", () => {
  expect(externalPageOf("vlJuicerPrefix/harbour")).toBeUndefined();
  withSettings({ socialFeedHostname: "feeds.example" });
  // The slash in the name becomes %2F, so the name stays one step of the path and cannot lead out
  // of /api/feeds/.
  expect(externalPageOf("vlJuicerPrefix/../admin")).toMatchObject({
    address: "https://feeds.example/api/feeds/..%2Fadmin/iframe",
  });
});

// Whole parts of the host name are compared, without the last one: max is not x, and an x in the
// path or the query does not count. Twitter matches because URL writes hosts in small letters.
test.each([
  ["https://www.facebook.example/corvane", "facebook"],
  ["https://x.example/corvane", "timeline"],
  ["https://www.Twitter.example/corvane", "timeline"],
  ["https://max.example/corvane", "frame"],
  ["https://help.example/manual-2.x.html", "frame"],
  ["https://help.example/?from=https://x.example", "frame"],
])("%s is shown as a %s", (target, kind) => {
  withSettings({ facebookScriptUrl: SCRIPT, timelineScriptUrl: SCRIPT, outsideScriptHosts: [] });
  const isOfNetwork = kind !== "frame";
  // The script's host is not on the list yet, so pages of networks open outside; once it is named,
  // they get their own kind.
  expect(externalPageOf(target)?.kind).toBe(isOfNetwork ? "outside" : kind);
  withSettings({ outsideScriptHosts: ["scripts.example"] });
  expect(externalPageOf(target)?.kind).toBe(kind);
  vi.spyOn(Config, "OS", "get").mockReturnValue({ ...Config.OS, isBrowserIOS: true });
  // On iOS only facebook changes, because its script is left out there; the timeline stays.
  expect(externalPageOf(target)?.kind).toBe(kind === "facebook" ? "outside" : kind);
});
