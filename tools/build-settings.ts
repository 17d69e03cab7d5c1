import { readFileSync } from "node:fs";
import corvane from "../settings/corvane.json" with { type: "json" };

type DemoSettings = typeof corvane;
type BaseConfig = DemoSettings["BASE_CONFIG"];

type Changed<T, Changes> = Omit<T, keyof Changes> & Changes;

/** As the demo company's, where other builds may have more to say. */
export type BuildSettings = Changed<
  DemoSettings,
  {
    BASE_CONFIG: Changed<
      BaseConfig,
      {
        settings: Changed<
          BaseConfig["settings"],
          {
            tenantType: "company" | "school" | "kindergarten" | "organization" | "group";
            /** Without one, people name their company first. */
            serverTenantKey: string | null;
            serverTenantName: string | null;
            defaultTab: "chat" | "events";
            /** Without one, the maker stands in. */
            androidDeveloperName: string | null;
            androidCertificateFingerprints: string[];
            /** Hosts whose scripts may run in the app: of maps, of the help centre, of social networks. */
            outsideScriptHosts: string[];
          }
        >;
        features: Changed<
          BaseConfig["features"],
          {
            introWalkthrough: {
              enabled: boolean;
              justScreens?: boolean;
              noOfSlides?: number;
              distinguishPhoneAndTablet?: boolean;
            };
          }
        >;
      }
    >;
  }
>;

/**
 * The settings of one build: those of the demo company, overlaid with the file that VL_SETTINGS
 * names. Such a file holds only what differs.
 */
export function readBuildSettings(file = process.env.VL_SETTINGS): BuildSettings {
  const demo = corvane as BuildSettings;
  return file ? overlay(demo, JSON.parse(readFileSync(file, "utf8"))) : demo;
}

function overlay<T>(base: T, changes: unknown): T {
  if (!isRecord(base) || !isRecord(changes)) return changes as T;
  const result: Record<string, unknown> = { ...base };
  for (const [key, value] of Object.entries(changes)) {
    result[key] = key in result ? overlay(result[key], value) : value;
  }
  return result as T;
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}
