import { dateLanguage } from "./date-locales";

/** The colon behind a word. French keeps it off the word, on the same line. */
export const colon = (): string => (dateLanguage.value === "fr" ? "\u00a0:" : ":");

/** "Priority: High" */
export const labelled = (label: string, value: string | number): string =>
  `${label}${colon()} ${value}`;
