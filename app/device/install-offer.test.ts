/*
 * Checks that only a browser build names its manifest, and not before the startup has completed.
 */
import { expect, test } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { Config } from "@/config";
import { watchInstallOffer } from "./install-offer";

const manifest = () => document.querySelector("link[rel=manifest]")?.getAttribute("href");

// The phone comes first: the browser case leaves its link in the page, where the phone case would
// find it.
test.each([
  ["a phone never", false, undefined],
  ["a browser, once the first screen stands,", true, "site.webmanifest"],
])("%s hears what can be installed", (_, is, expected) => {
  Config.IsBuildTargetBrowser = is;
  watchInstallOffer();
  expect(manifest()).toBeUndefined();
  appEvents.emit("vl-startup-completed");
  expect(manifest()).toBe(expected);
});
