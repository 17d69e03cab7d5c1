import { writeNumber } from "@/base/language/numbers";
import { t } from "@/base/language/texts";
import { inject } from "@/registry";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";
import { type GroupEvent, isPoll, type ParticipationState } from "./group-event";
import { needsAnswer, needsVote } from "./participation";

/** What an event waits for, and until when. Nothing when the person has answered. */
export function requestText(event: GroupEvent): string {
  const deadline = deadlineOf(event);
  const until = (pattern: string) => inject(VlDateFormatService).format(deadline!, pattern);
  if (needsVote(event)) {
    return deadline
      ? `${t("events.label.needs_your_vote_until")} ${until("ddd, Do MMM LT")}`
      : t("events.label.needs_your_vote");
  }
  if (!needsAnswer(event)) return "";
  return deadline
    ? `${t("events.label.needs_your_participation_decision_until")} ${until("Do MMM LT")}`
    : t("events.label.needs_your_participation_decision");
}

/** "You are going", "You did go". */
export function answerText({ archived }: GroupEvent, answer: ParticipationState): string {
  const isOver = archived;
  return {
    JOIN: t(isOver ? "events.label.you_were_going" : "events.label.you_are_going"),
    MAYBE: t(isOver ? "events.label.you_were_maybe_going" : "events.label.you_are_maybe_going"),
    DECLINE: t(isOver ? "events.label.you_were_not_going" : "events.label.you_are_not_going"),
  }[answer];
}

/** "Draft", "Canceled", "Past", or nothing. */
export function stateText({ published, canceled, archived }: GroupEvent): string {
  if (!published) return t("common.label.draft");
  if (canceled) return t("common.label.canceled");
  return archived ? t("common.label.archived") : "";
}

/** "12.5 EUR"; without an amount, only that it costs something. */
export function priceText({ price }: GroupEvent): string {
  if (!price?.amount) return t("events.label.payable_event");
  return `${writeNumber(price.amount)}\u00a0${price.currency}`;
}

/** Some deadlines come without their zone, which is UTC. */
export const withZone = (limit?: string) => limit?.replace(/(Z|\+0000)?$/, "Z");

/** Until when the members are to answer. */
function deadlineOf(event: GroupEvent): string | undefined {
  const { voteTimeLimit, participationTimeLimit } = event.reminder ?? {};
  return withZone(isPoll(event) ? voteTimeLimit : participationTimeLimit);
}
