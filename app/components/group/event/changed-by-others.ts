import { t } from "@/base/language/texts";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import { type GroupEvent, isPoll } from "@/common/group-events/group-event";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

/** Known only of what happens while the event is open. */
interface Author {
  userDisplayName: string;
}

export function sayClosed(author?: Author): Promise<unknown> {
  return inject(VlPopupService).alert(
    t("events.popup.title.event_poll_closed_by_other_person"),
    author ? t("events.popup.body.event_poll_closed_by_other_person", { ...author }) : "",
    t("common.button.ok_got_it"),
  );
}

export function sayDeleted(author?: Author): Promise<unknown> {
  return inject(VlPopupService).alert(
    t("events.popup.title.event_deleted_by_other_person"),
    author ? t("events.popup.body.event_deleted_by_other_person", { ...author }) : "",
    t("common.button.ok_got_it"),
  );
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
  await (isClosed ? sayClosed() : sayDeleted());
  return undefined;
}
