import { readFileSync } from "node:fs";
import corvane from "../settings/corvane.json" with { type: "json" };

export type BuildSettings = typeof corvane;

/**
 * The settings of one build: those of the demo company, overlaid with the file that VL_SETTINGS
 * names. Such a file holds only what differs.
 */
export function readBuildSettings(file = process.env.VL_SETTINGS): BuildSettings {
  return file ? overlay(corvane, JSON.parse(readFileSync(file, "utf8"))) : corvane;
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
