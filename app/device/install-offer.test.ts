import { expect, test } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { Config } from "@/config";
import { watchInstallOffer } from "./install-offer";

const manifest = () => document.querySelector("link[rel=manifest]")?.getAttribute("href");

test.each([
  ["a phone", false, undefined],
  ["a browser", true, "site.webmanifest"],
])("%s is told what it could install only when the first screen stands", (_, is, expected) => {
  Config.IsBuildTargetBrowser = is;
  watchInstallOffer();
  expect(manifest()).toBeUndefined();
  appEvents.emit("vl-startup-completed");
  expect(manifest()).toBe(expected);
});
