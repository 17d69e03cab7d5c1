import { type RouteLocationRaw, START_LOCATION } from "vue-router";
import { appRouter, type StateName } from "@/base/router/app-router";
import { type PlaceType, PLACES } from "./places";

/** What a screen is opened with, by name. What has no value stays out of the address. */
export type AddressValues = Record<string, unknown>;

/**
 * The address of a state with its values: those that its path names stand there, the others in the
 * query. A record travels as JSON, and is read again with `recordIn`.
 */
export function addressOf(state: StateName, values: AddressValues = {}): RouteLocationRaw {
  const path = appRouter.getRoutes().find(({ name }) => name === state)?.path ?? "";
  const inPath = new Set([...path.matchAll(/:(\w+)/g)].map(([, name]) => name));
  const params: Record<string, string> = {};
  const query: Record<string, string> = {};
  for (const [name, value] of Object.entries(values)) {
    if (value === undefined || value === null) continue;
    const part = inPath.has(name) ? params : query;
    part[name] = typeof value === "object" ? JSON.stringify(value) : String(value);
  }
  // For the compiler, each name has a type of its own.
  return { name: state, params, query } as RouteLocationRaw;
}

/** For a link to one of several places of a kind. It stays the same wherever somebody is. */
export function linkTo(type: PlaceType, id: string): string {
  const { state, idName = "" } = PLACES[type];
  return appRouter.resolve(addressOf(state, { [idName]: id }), START_LOCATION).href;
}

/** The record in a part of an address. People change addresses too: nonsense is as good as nothing. */
export function recordIn<T extends object>(part: unknown): T | undefined {
  try {
    const value: unknown = JSON.parse(String(part));
    return typeof value === "object" && value !== null ? (value as T) : undefined;
  } catch {
    return undefined;
  }
}
