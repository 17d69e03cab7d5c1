/*
 * Checks that outside a browser build, download hands the file to the device.
 */
import { expect, test, vi } from "vitest";
import { Config } from "@/config";
import { installFakeBridge } from "@/device/fake-bridge";
import { download } from "./download";

test("a phone, which has no downloads, opens the file", async () => {
  vi.spyOn(Config, "IsBuildTargetBrowser", "get").mockReturnValue(false);
  const { told } = installFakeBridge("android");
  await download(new Blob(["a,b"], { type: "text/csv" }), "Export 10:15?.csv");
  // download passes the name on unchanged; the colon and question mark become underscores beyond
  // it.
  expect(told).toEqual(["open document Export 10_15_.csv"]);
});
