import type { TextKey } from "@/base/language/texts";
import { isEqual } from "@/base/utils/is-equal";
import { email } from "@/common/contact/contact-rules";
import { isAbsoluteUrl } from "@/ui/links/addresses";

export interface Choice {
  value: unknown;
  text: TextKey;
}

type Control =
  | { control: "switch"; on?: unknown; off?: unknown }
  /** Handed what is chosen, which may be none of the usual ones. */
  | { control: "choice"; choices: (chosen: unknown) => Choice[] }
  | { control: "several"; options: { value: string; description: string }[] }
  | {
      control: "text";
      type?: "text" | "url" | "email" | "tel" | "password" | "regexp";
      least?: number;
      most: number;
      isRequired?: boolean;
      placeholder?: TextKey;
    }
  | { control: "number"; least: number; most: number };

interface Described<R> {
  label: TextKey;
  help?: TextKey;
  isShown?: (record: R) => boolean;
  /** Belongs to the setting above it. */
  isIndented?: boolean;
}

/** One thing that a settings page sets in a record. */
export type Setting<R> = Described<R> &
  Control & {
    field: keyof R & string;
    /** Where the field is a record of its own: which part of it. */
    part?: string;
    /** What the field holds when nothing is set. */
    none: unknown;
  };

/** Something that is set elsewhere, and only told here. */
export type Fact<R> = Described<R> & { control: "fact"; tell: (record: R) => string };

export interface SettingsSection<R> {
  title: TextKey;
  /** Belongs to the section above it. */
  isPart?: boolean;
  settings: (Setting<R> | Fact<R>)[];
}

/** What is on or off. */
export const SWITCH = { control: "switch", none: false } as const;
/** Of a field that says what is switched off. */
export const OPPOSITE_SWITCH = { ...SWITCH, on: false, off: true } as const;

type Fields = Record<string, unknown>;

export function readSetting<R extends object>(
  { field, part, none }: Setting<R>,
  record: R,
): unknown {
  const value = record[field];
  return (part ? (value as Fields | undefined)?.[part] : value) ?? none;
}

export function writeSetting<R extends object>(
  { field, part }: Setting<R>,
  record: R,
  value: unknown,
): void {
  const place = part ? (record[field] as Fields) : (record as Fields);
  place[part ?? field] = value;
}

/** Blanks around a text have been pasted with it, and spoil an id or a pattern. In a password they may be meant. */
export function dropBlanks<R extends object>(setting: Setting<R>, record: R): void {
  if (setting.control !== "text" || setting.type === "password") return;
  const text = String(readSetting(setting, record) ?? "");
  if (text !== text.trim()) writeSetting(setting, record, text.trim());
}

/** What is wrong with a value. */
export function mistakeIn<R>(setting: Setting<R>, value: unknown): TextKey | undefined {
  if (setting.control === "number" && !isEqual(value, setting.none)) {
    if (typeof value !== "number") return "common.error.number";
    if (value < setting.least) return "common.error.number_min";
    if (value > setting.most) return "common.error.number_max";
  }
  if (setting.control !== "text") return undefined;
  const text = String(value ?? "").trim();
  if (!text) return setting.isRequired ? "common.error.required" : undefined;
  if (text.length < (setting.least ?? 0)) return "common.error.minlength";
  if (text.length > setting.most) return "common.error.maxlength";
  if (setting.type === "url" && !isAbsoluteUrl(text)) return "common.error.url";
  if (setting.type === "email" && !email(text)) return "common.error.email";
  if (setting.type === "regexp" && !isRegexp(text)) return "common.error.regexp";
  return undefined;
}

function isRegexp(text: string): boolean {
  try {
    return Boolean(new RegExp(text, "i"));
  } catch {
    return false;
  }
}
