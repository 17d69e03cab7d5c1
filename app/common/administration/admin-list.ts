import type { VNode } from "vue";
import { t, type TextKey } from "@/base/language/texts";
import { isVeryLimited } from "@/common/security/permission.service";
import { type StoredRestriction, unite } from "@/common/users/restriction";

/** An entry. In lists of two levels, it knows those that stand below it. */
export type WithOthers<T> = T & { below?: T[] };

/**
 * What one of the administration's lists has of its own: `AdminListPage` shows them all. Whoever leaves out
 * `reorder` has a list that stands by name.
 */
export interface AdminList<T extends object> {
  icon: string;
  title: TextKey;
  /** Markup in which "linkArticle" and "linkVideo" are addresses in the help centre. */
  help: TextKey;
  linkArticle?: string;
  linkVideo?: string;
  add: TextKey;
  /** Nobody begins with a new entry before the others are there. */
  isNeededToAdd?: boolean;
  notLoaded: TextKey;
  /** All of the company, in their order. */
  load(): Promise<T[]>;
  idOf(entry: T): string | number;
  describe(entry: T): EntryDescription;
  /** Opens the editor, for a new entry without one. Answers whether anything may have changed. */
  edit(entry?: T): Promise<unknown>;
  /** Stores the order. Where that fails, the person is told, and it rejects. */
  reorder?(entries: T[]): Promise<unknown>;
  /** Whether an entry may come to stand below another one. Without it, none may. */
  mayStandBelow?(entry: T): boolean;
  /** Leads to the place in the app where people find an entry. */
  view?: {
    label: TextKey;
    /** Some show nowhere yet. */
    isOffered?(entry: T): boolean;
    /** Administrators see everything here, and there only what is meant for them. */
    isReadable(entry: T): boolean;
    /** Loads again what the administrator may read. */
    refresh(): Promise<unknown>;
    open(entry: T): unknown;
  };
}

export interface EntryDescription {
  name: string;
  /** Where it is another than that of the list. */
  icon?: string;
  /** In place of the icon. */
  picture?: VNode;
  /** A few words, or an address. */
  about?: string;
  /** Such as where it shows. */
  state?: string;
  /** It shows nowhere. */
  isOff?: boolean;
  readers?: string;
  /** What is worth a second look. */
  warning?: string;
  /** In place of the closed eye, which says that hardly anybody sees it. */
  warningIcon?: string;
}

interface Areas {
  activeInInternalArea?: boolean;
  activeInPublicArea?: boolean;
}

/** In which area of the app something shows. */
export function describeAreas(areas: Areas): Pick<EntryDescription, "state" | "isOff"> {
  const { activeInInternalArea, activeInPublicArea } = areas;
  if (activeInInternalArea && activeInPublicArea) {
    return { state: t("common.label.public_and_internal_enabled") };
  }
  if (activeInInternalArea) return { state: t("common.label.internal_enabled") };
  if (activeInPublicArea) return { state: t("common.label.public_enabled") };
  return { state: t("common.label.disabled"), isOff: true };
}

/** Who sees something, with a warning where that is hardly anybody. Visitors need no right to see it. */
export function describeReaders(
  restrictions: readonly StoredRestriction[],
  areas?: Areas,
): Pick<EntryDescription, "readers" | "warning"> {
  const { userIds, userGroupIds } = unite(restrictions);
  const userCount = new Set(userIds).size;
  const userGroupCount = new Set(userGroupIds).size;
  const isLimited = isVeryLimited({ ...areas, restrictions });
  return {
    readers: t("common.label.visibility_user_and_user_groups", { userCount, userGroupCount }),
    warning: isLimited ? t("common.label.visibility_very_limited") : undefined,
  };
}
