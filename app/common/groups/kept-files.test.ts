/*
 * Checks on a faked Android phone that forgetting a group removes its kept pictures and has the
 * device delete the kept documents.
 */
import { expect, test, vi } from "vitest";
import { Config } from "@/config";
import { installFakeBridge } from "@/device/fake-bridge";
import { forgetKeptFilesOf } from "./kept-files";

test("what a phone has kept of a group goes with it", async () => {
  vi.spyOn(Config, "IsBuildTargetBrowser", "get").mockReturnValue(false);
  // Both ids begin with "g1": a bare match on that text would take the avatar of g10 too.
  const kept = ["/image/v1/group/g1/gallery/p1/small", "/image/v1/group/g10/avatar"];
  const open = async () => ({
    keys: async () => kept.map((url) => ({ url })),
    delete: async ({ url }: { url: string }) => kept.splice(kept.indexOf(url), 1),
  });
  vi.stubGlobal("caches", { open });
  const { told } = installFakeBridge("android");
  forgetKeptFilesOf("g1");
  // forgetKeptFilesOf returns before its work is done, so the test has to wait.
  await vi.waitFor(() => expect(told).toEqual(["delete documents"]));
  expect(kept).toEqual(["/image/v1/group/g10/avatar"]);
});
