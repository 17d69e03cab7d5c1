import type { BadgeKey, BadgesFromServer, BadgeValue } from "./badge";
import type { BadgeKind } from "./badge-counts";

/** Answers the same record where there is nothing to change. */
export type BadgeEdit = (record: BadgesFromServer) => BadgesFromServer;

/**
 * What the person has just read or marked. An answer that was asked for before the back end knew of it
 * says otherwise, and is edited once more: what was read never comes back.
 */
export class BadgeChange {
  hasChangedAnything = false;
  /** The moment in which the back end knew of it. */
  knownSince = Infinity;

  constructor(
    readonly kind: BadgeKind,
    readonly id: string,
    private readonly edit: BadgeEdit,
  ) {}

  applyTo(record: BadgesFromServer): BadgesFromServer {
    const edited = this.edit(record);
    if (edited !== record) this.hasChangedAnything = true;
    return edited;
  }
}

export function withoutKey(key: BadgeKey): BadgeEdit {
  return (record) => (record[key]?.values?.length ? { ...record, [key]: undefined } : record);
}

/** Adds what the back end has not said yet. */
export function withItem(key: BadgeKey, item: BadgeValue): BadgeEdit {
  return (record) => {
    const values = record[key]?.values ?? [];
    if (values.some(({ id }) => id === item.id)) return record;
    const entry = { lastModified: item.createdAt, values: [...values, item] };
    return { ...record, lastModifiedDisplay: item.createdAt, [key]: entry };
  };
}

/** Takes away what is about one event, file, post, task or form. */
export function withoutItem(itemId: string): BadgeEdit {
  const isAbout = ({ id, parentId }: BadgeValue) => id === itemId || parentId === itemId;
  return (record) => {
    const changed = Object.entries(record).flatMap(([key, entry]) => {
      if (typeof entry !== "object" || !entry.values?.some(isAbout)) return [];
      return [[key, { ...entry, values: entry.values.filter((value) => !isAbout(value)) }]];
    });
    return changed.length ? { ...record, ...Object.fromEntries(changed) } : record;
  };
}
