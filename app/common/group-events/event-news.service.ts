import { t } from "@/base/language/texts";
import type { BadgeValue, EventBadgeKey } from "@/common/badges/badge";
import { EVENT_KEYS } from "@/common/badges/badge-counts";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { Live } from "@/live";
import { inject } from "@/registry";
import { type GroupEvent, isPoll } from "./group-event";

type News = BadgeValue & { key: EventBadgeKey };

/** What has happened to the events of a group since the person looked last. It stays marked while they look. */
export class EventNewsService extends Live {
  private news: News[] = [];

  /** Takes what is unread for read. Whoever has just come sees only what is new since the last visit. */
  read(wrapper: GroupWrapper, hasJustCome: boolean): void {
    const { badgesFromServer } = wrapper;
    const unread = EVENT_KEYS.flatMap((key) =>
      (badgesFromServer?.[key]?.values ?? []).map((value) => ({ ...value, key })),
    );
    if (hasJustCome) this.news = unread;
    else if (unread.length > 0) this.news.push(...unread);
    else return;
    void inject(BadgeResetService).resetBadgeEvent(wrapper);
  }

  /** "new", "canceled", or several of these. */
  textOf(event: GroupEvent): string {
    const { fromVote, archived } = event;
    const has = (...keys: EventBadgeKey[]) => this.of(event).some(({ key }) => keys.includes(key));
    if (archived) return "";
    const words = [
      (has("eventNew") || (has("eventFinalized") && !fromVote)) && t("common.label.new"),
      has("eventCanceled") && t("events.label.event_reported_canceled"),
      has("eventUpdatedVote", "eventUpdatedFinalized") && t("events.label.event_reported_updated"),
      has("eventFinalized") && fromVote && t("events.label.event_reported_finalized"),
      this.whoHasAnswered(event).length > 0 &&
        (isPoll(event)
          ? t("events.label.event_poll_reported_somebody_voted")
          : t("events.label.event_reported_somebody_changed_his_participation")),
    ];
    return words.filter(Boolean).join(" · ");
  }

  /** The people who have voted, or changed their answer, since. */
  whoHasAnswered(event: GroupEvent): string[] {
    const isAnswer = (key: EventBadgeKey) =>
      isPoll(event)
        ? key === "eventUpdatedVotePoll"
        : key.startsWith("eventUpdatedFinalizedParticipationState");
    return this.of(event).flatMap(({ key, originatorUserId }) =>
      isAnswer(key) && originatorUserId ? originatorUserId : [],
    );
  }

  private of({ id }: GroupEvent): News[] {
    return this.news.filter((each) => each.id === id);
  }
}
