import { t } from "@/base/language/texts";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import { type GroupEvent, isPoll } from "@/common/group-events/group-event";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { offerToCopy } from "@/ui/popup/words-to-copy";

/** Known only of what happens while the event is open. */
export interface Author {
  userDisplayName: string;
}

export type Ending = "event_deleted" | "event_poll_closed";

/** Nothing can be saved there any more: what somebody was writing can be copied where its editor closes. */
export function sayEnded(what: Ending, author?: Author, words?: string): Promise<unknown> {
  const title = t(`events.popup.title.${what}_by_other_person`);
  const body = author ? t(`events.popup.body.${what}_by_other_person`, { ...author }) : "";
  if (words) return offerToCopy(title, body, words);
  return inject(VlPopupService).alert(title, body, t("common.button.ok_got_it"));
}

interface Expected {
  id: string;
  groupId: string;
  isPoll: boolean;
}

/**
 * The event as it is by now, for whoever is about to save something in it. Where others have deleted it,
 * or closed the poll, the person is told, and there is no answer.
 */
export async function loadToChange(expected: Expected): Promise<GroupEvent | undefined> {
  const present = await inject(EventCacheService).reload(expected.groupId, expected.id);
  const isClosed = present && expected.isPoll && !isPoll(present);
  if (present && !isClosed) return present;
  inject(NotificationFactory).hide();
  await sayEnded(isClosed ? "event_poll_closed" : "event_deleted");
  return undefined;
}
