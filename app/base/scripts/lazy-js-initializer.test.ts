/*
 * Holds back the start of the app with a promise and catches the script elements instead of
 * loading them, so that the test decides when the app has started and whether a script arrives or
 * fails.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { inject, provide } from "@/registry";
import { LazyJsInitializer } from "./lazy-js-initializer";

let start: () => void;
let scripts: HTMLScriptElement[];

beforeEach(() => {
  scripts = [];
  const started = new Promise<void>((resolve) => (start = resolve));
  provide(VlUpdateService, { afterStartup: (callback) => started.then(callback) as never });
  vi.spyOn(document.body, "append").mockImplementation((element) => {
    scripts.push(element as HTMLScriptElement);
  });
});

test("a script is loaded once, after the start; one that failed is tried again", async () => {
  const loader = inject(LazyJsInitializer);
  const first = loader.loadJavaScript("maps", "https://maps.example/api.js");
  expect(loader.loadJavaScript("maps", "https://maps.example/api.js")).toBe(first);
  await Promise.resolve();
  expect(scripts).toHaveLength(0);

  start();
  await vi.waitFor(() => expect(scripts).toHaveLength(1));
  scripts[0]!.onerror!(new Event("error"));
  // The loader drops its failed promise before this wait is over. A call made earlier would still
  // get the old one.
  await expect(first).rejects.toThrow("Error loading maps");

  const second = loader.loadJavaScript("maps", "https://maps.example/api.js");
  await vi.waitFor(() => expect(scripts).toHaveLength(2));
  scripts[1]!.onload!(new Event("load"));
  await second;
  // A load that succeeded stays in the map, so no third element is made.
  await loader.loadJavaScript("maps", "https://maps.example/api.js");
  expect(scripts).toHaveLength(2);
});
