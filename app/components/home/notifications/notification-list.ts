import { plain } from "@/base/storage/stored-entry";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import type { BadgeHistoryEntry, BadgeKey, BadgesFromServer } from "@/common/badges/badge";
import type { BadgeKind } from "@/common/badges/badge-counts";
import { badgeOwners } from "@/common/badges/badge-owners";
import { inject } from "@/registry";
import type { Notification } from "./notification";
import { MARKED_AS_UNREAD } from "./notification-kinds";

type ModuleSwitches = Partial<TenantProperties>;

/** Whether the company has what a notification is about. */
const IS_ON: Record<BadgeHistoryEntry["topType"], (company: ModuleSwitches) => unknown> = {
  group: ({ groupEnabled, rapidGroupEnabled }) => groupEnabled || rapidGroupEnabled,
  channel: () => true,
  form: ({ formEnabled, campaignEnabled, surveyEnabled }) =>
    formEnabled || campaignEnabled || surveyEnabled,
  taskContainer: ({ taskEnabled }) => taskEnabled,
  dispatch: ({ documentDispatchEnabled }) => documentDispatchEnabled,
};

/** Nothing is asked for in a module that is off: its old notifications only stay to be read. */
export const isModuleOn = ({ topType }: Pick<Notification, "topType">) =>
  Boolean(IS_ON[topType]?.(inject(TenantConfigurationService).getTenantProperties()));

export const countUnread = (history: readonly Notification[]) =>
  history.filter((notification) => !notification.seen && isModuleOn(notification)).length;

/** The groups to come back to, as notifications without a time. */
export function markedGroups(): Notification[] {
  return badgeOwners.group.all().flatMap(([topId, { badges }]) => {
    if (!badges?.groupUnread) return [];
    return { type: MARKED_AS_UNREAD, topType: "group", topId, seen: false };
  });
}

/** What counts as unread, and what the history of the back end does not hold any more. */
export function unreadBeyond(history: readonly Notification[]): Notification[] {
  const known = new Set(history.map(({ id }) => id));
  return (Object.keys(badgeOwners) as BadgeKind[]).flatMap((topType) =>
    badgeOwners[topType]
      .all()
      .flatMap(([topId, owner]) => unreadIn(topType, topId, plain(owner).badgesFromServer))
      .filter(({ id }) => !known.has(id)),
  );
}

function unreadIn(topType: BadgeKind, topId: string, record?: BadgesFromServer): Notification[] {
  return Object.entries(record ?? {}).flatMap(([key, entry]) => {
    // The message that holds a new picture is there already.
    if (typeof entry !== "object" || key === "galleryNew") return [];
    const type =
      key === "articleNew" ? "articlePublished" : (key as Exclude<BadgeKey, "articleNew">);
    return (entry.values ?? []).map((value) => ({ ...value, type, topType, topId, seen: false }));
  });
}
