/*
 * Mounts the colour chooser with different indexes and checks which one it hands back: a usable
 * index stays, an unusable one gives way to a colour of the company.
 */
import { Quasar } from "quasar";
import { expect, test, vi } from "vitest";
import { createApp, h, ref } from "vue";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { provide } from "@/registry";
import VlColorSchemeChooser from "./vl-color-scheme-chooser.vue";

// Two colours have the indexes 0 and 1. "2" is past the end and "" names none, while "-1" is kept
// as the choice of no colour.
test.each([
  { index: "-1", becomes: "-1" },
  { index: "1", becomes: "1" },
  { index: "2", becomes: "1" },
  { index: "", becomes: "1" },
])("the colour '$index' of two becomes '$becomes'", ({ index, becomes }) => {
  // Fixes the random pick near its upper end, so that the last index, 1, is expected.
  vi.spyOn(Math, "random").mockReturnValue(0.99);
  const properties = { backgroundColorSchemeMerge: ["red", "blue"] } as TenantProperties;
  provide(TenantConfigurationService, { getTenantProperties: () => properties });
  const colorIndex = ref(index);
  createApp(() =>
    h(VlColorSchemeChooser, {
      modelValue: colorIndex.value,
      "onUpdate:modelValue": (chosen) => (colorIndex.value = chosen),
    }),
  )
    .use(Quasar)
    .mount(document.createElement("div"));
  // Read without waiting for a tick, so the replacement must be emitted during mounting.
  expect(colorIndex.value).toBe(becomes);
});
