import type { RouteLocationNormalized } from "vue-router";
import { appEvents } from "@/base/events/app-events";
import { storedEntry } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import { Config } from "@/config";
import { Live } from "@/live";
import type { AddressValues } from "./address";
import { type PlaceType, PLACES } from "./places";

/** A place that was visited. */
export interface NavigationHistoryEntry {
  type: PlaceType | "app-admin-realm";
  /** Of a place that exists once, a fixed text; of a page of the administration, its state. */
  id?: string;
  /** With what a page of the administration was opened. */
  params?: AddressValues;
}

const stored = storedEntry<NavigationHistoryEntry[]>("navigationHistory", { isOfWindow: true });

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** A group or channel is gone from its cache. */
    "group:clearcache": { groupId: string };
    "channel:clearcache": { channelId: string };
  }
}

export const DASHBOARD: NavigationHistoryEntry = { type: "dashboard", id: PLACES.dashboard.id };

/** Their pages tell when they open: an address can name what is gone. */
const TELL_THEMSELVES: PlaceType[] = ["group", "channel", "external"];

/** The place that an address leads to. */
export function placeAt({
  name,
  params,
}: Pick<RouteLocationNormalized, "name" | "params">): NavigationHistoryEntry | undefined {
  const state = String(name);
  if (state.startsWith("app-admin.")) {
    const page = { type: "app-admin-realm", id: state } as const;
    return Object.keys(params).length > 0 ? { ...page, params } : page;
  }
  const types = Object.keys(PLACES) as PlaceType[];
  const type = types.find((one) => PLACES[one].state === state);
  if (!type || TELL_THEMSELVES.includes(type)) return undefined;
  const { id, idName = "" } = PLACES[type];
  return { type, id: id ?? params[idName]?.toString() };
}

const MOST_ENTRIES = 30;

/** The places that were visited, oldest first, and which of them is the current one. */
export class NavigationHistory extends Live {
  private position = this.entries.length - 1;

  constructor() {
    super();
    // Android starts the app anew where others bring it back.
    if (Config.OS.isAndroid || this.entries.length === 0) this.restart();
    appEvents.on("group:clearcache", ({ groupId }) => this.drop(groupId));
    appEvents.on("channel:clearcache", ({ channelId }) => this.drop(channelId));
  }

  get current(): NavigationHistoryEntry | undefined {
    return this.entries[this.position];
  }

  /** Forgets everything. The first place is always the dashboard. */
  restart(): void {
    stored.value = [DASHBOARD];
    this.position = 0;
  }

  /** Notes where somebody goes, after the current place. What came after that is forgotten. */
  record(entry: NavigationHistoryEntry): void {
    const { entries } = this;
    entries.splice(this.position + 1);
    if (!isEqual(entries.at(-1), entry)) entries.push(entry);
    if (entries.length > MOST_ENTRIES) entries.shift();
    this.position = entries.length - 1;
  }

  /** Notes the place of a page that has opened, by whatever way. One that was gone back to is known. */
  arrive(entry: NavigationHistoryEntry): void {
    if (!isEqual(this.current, entry)) this.record(entry);
  }

  /** The place before or after the current one. */
  near(by: -1 | 1): NavigationHistoryEntry | undefined {
    return this.entries[this.position + by];
  }

  /** Makes that place the current one. */
  move(by: -1 | 1): void {
    this.position += by;
  }

  /** Answers what makes everything as it is now: somebody has not left this place after all. */
  keep(): () => void {
    const { position } = this;
    const kept = [...this.entries];
    return () => {
      this.entries.splice(0, MOST_ENTRIES, ...kept);
      this.position = position;
    };
  }

  private get entries(): NavigationHistoryEntry[] {
    stored.value ??= [];
    return stored.value;
  }

  /** Where it stood between two visits of one place, going back would seem to do nothing. */
  private drop(id: string): void {
    const { entries } = this;
    const left = entries.filter((entry) => entry.id !== id);
    const places = left.filter((entry, index) => !isEqual(entry, left[index - 1]));
    entries.splice(0, entries.length, ...places);
    this.position = entries.length - 1;
  }
}
