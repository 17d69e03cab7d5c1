/*
 * Checks which logo ends up in a document: the company's when it is a PNG, the app's when the type
 * does not suit or loading fails.
 */
import { expect, test } from "vitest";
import { HttpClient } from "@/base/requests/http-client";
import { provide } from "@/registry";
import { ImageUrlService } from "./image-url.service";
import { loadTenantLogo } from "./picture-data";

test.each([
  { icon: "image/png", shown: "own" },
  { icon: "image/webp", shown: "app's" },
  { icon: undefined, shown: "app's" },
])("a document shows the $shown logo where the company's is of type $icon", async (given) => {
  // The fake address is also the content of the fake picture, so the base64 text at the end tells
  // which one was loaded.
  provide(ImageUrlService, { tenantAppIconBig: (isBuiltIn) => (isBuiltIn ? "app's" : "own") });
  provide(HttpClient, {
    async get<T>(address: string) {
      const type = address === "own" ? given.icon : "image/png";
      if (!type) throw new Error("It is gone");
      return new Blob([address], { type }) as T;
    },
  });
  expect(await loadTenantLogo()).toBe(`data:image/png;base64,${btoa(given.shown)}`);
});
