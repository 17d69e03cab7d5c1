import { shallowReactive, shallowRef } from "vue";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { wait } from "@/base/utils/wait";
import { Config } from "@/config";
import type englishTexts from "../../../public/i18n/json/ui-en.json";
import { escapeHtml, Markup } from "./markup";
import { addressOfTable } from "./table-address";

/** The key of one of the app's own texts. A key that no table has does not compile. */
export type TextKey = keyof typeof englishTexts;

export type TextParameters = Record<string, string | number | undefined>;

type TextTable = Record<string, string>;

declare global {
  interface Window {
    /** Tables that the host page has read while the code of the app was loading. Nothing where that has failed. */
    firstTexts?: Map<string, Promise<string | undefined>>;
  }
}

/** The start waits for the texts, but not for ever: where there are none, others stand in. */
const LONGEST_WAIT = 30_000;

const tables = shallowReactive(new Map<string, TextTable>());
const loading = new Map<string, Promise<void>>();

/** The tables in which a text is looked up, in this order. */
const chain = shallowRef<readonly string[]>([]);

/** A text of the app in the current language. What shows it follows a change of language. */
export function t(key: TextKey, parameters: TextParameters = {}): string {
  return fill(lookUp(key), (name) => String(parameters[name] ?? ""));
}

/** As `t`, for texts that hold tags. What people typed shows as they typed it. */
export function tMarkup(
  key: TextKey,
  parameters: Record<string, TextParameters[string] | Markup> = {},
): Markup {
  const html = fill(lookUp(key), (name) => {
    const value = parameters[name] ?? "";
    return value instanceof Markup ? value.html : escapeHtml(String(value));
  });
  return new Markup(html);
}

/** Texts for somebody else, who may read another language than the person at this screen. */
export async function textsFrom(keys: readonly string[]): Promise<typeof t> {
  await Promise.all(keys.map(loadTable));
  return (key, parameters = {}) =>
    fill(lookUp(key, keys), (name) => String(parameters[name] ?? ""));
}

/** Looks texts up in these tables from now on. Resolves when the first `needed` of them are there. */
export async function useTables(keys: readonly string[], needed = keys.length): Promise<void> {
  chain.value = keys;
  const loads = keys.map(loadTable);
  await Promise.all(loads.slice(0, needed));
}

/** Rejects when the texts of a table can't be had now. */
export async function needTable(key: string): Promise<void> {
  await loadTable(key);
  if (!tables.has(key)) throw new Error(`The texts of ${key} could not be loaded`);
}

/** Puts a table in place without asking for its file. For tests. */
export function setTable(key: string, table: TextTable): void {
  tables.set(key, table);
  loading.set(key, Promise.resolve());
}

function lookUp(key: string, order = chain.value): string {
  for (const table of order) {
    const text = tables.get(table)?.[key];
    if (text !== undefined) return text;
  }
  return key;
}

function fill(text: string, value: (name: string) => string): string {
  return text.replace(/{{\s*(\w+)\s*}}/g, (_, name) => value(name));
}

function loadTable(key: string): Promise<void> {
  const present = loading.get(key);
  if (present) return present;
  const load = fetchTable(key).then(
    (table) => void tables.set(key, table),
    (error) => {
      loading.delete(key);
      vlRemoteLogger.error(`Texts: Error loading table ${key}`, error);
    },
  );
  loading.set(key, load);
  return load;
}

async function fetchTable(key: string): Promise<TextTable> {
  const reading = window.firstTexts?.get(key);
  window.firstTexts?.delete(key);
  const text = reading && (await Promise.race([reading, wait(LONGEST_WAIT)]));
  if (text) return JSON.parse(text);
  const answer = await fetch(addressOfTable(key, Config.AppVersion), {
    signal: AbortSignal.timeout(LONGEST_WAIT),
  });
  if (!answer.ok) throw new Error(`status ${answer.status}`);
  return answer.json();
}
