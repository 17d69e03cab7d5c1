import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Config } from "@/config";
import { forgetKeptImages, loadKeptImage } from "./kept-images";

beforeEach(() => {
  let kept = new Map<string, Response>();
  const store = {
    // The body of a Response can be read only once, so each match hands out a copy.
    match: async (address: string) => kept.get(address)?.clone(),
    put: async (address: string, answer: Response) => void kept.set(address, answer),
  };
  const open = async () => store;
  vi.stubGlobal("caches", { open, delete: async () => void (kept = new Map()) });
  // With true, loadKeptImage would go straight to the loader and keep nothing.
  Config.IsBuildTargetBrowser = false;
});
afterEach(() => {
  vi.unstubAllGlobals();
  Config.IsBuildTargetBrowser = true;
});

test("a phone shows a picture without network, until its person has signed out", async () => {
  const offline = () => Promise.reject(new Error("No network"));
  await loadKeptImage("a", async () => new Blob(["picture"]));
  expect(await (await loadKeptImage("a", offline)).text()).toBe("picture");
  await forgetKeptImages();
  await expect(loadKeptImage("a", offline)).rejects.toThrow("No network");
});
