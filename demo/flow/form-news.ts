/*
 * Turns events in the life of a form into badge entries for people. While the demo runs, tell
 * raises them as forms move; for the time before it, formNewsBefore derives them from the stored
 * forms and their histories, with remindersDue adding the reminders.
 */
import type { BadgeHistoryEntry, FormBadgeKey } from "../../app/common/badges/badge";
import type { FormSending } from "../../app/common/forms/form";
import { badgesOf } from "../badge/badges";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import type { Forms } from "./forms";
import type { KeptForm } from "./kept";

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

/** When the reminders of a sending were due, between two moments. */
export function remindersDue(
  { reminder, sentAt }: Pick<FormSending, "reminder" | "sentAt">,
  from: number,
  to: number,
): string[] {
  // With a limit on Friday at noon, a reminder of 24 hours falls on Thursday at noon. The range
  // leaves out from and includes to, so adjoining ranges neither skip nor repeat one. If the limit
  // is no valid date, the comparisons with NaN fail, and toISOString, which would throw, is not
  // reached.
  const limit = Date.parse(reminder?.responseDateTimeLimit ?? "");
  return (reminder?.responseReminders ?? [])
    .map(({ hours }) => limit - hours * HOUR)
    .filter((time) => time > from && time <= to && time > Date.parse(sentAt))
    .map((time) => new Date(time).toISOString());
}

export const reminderType = ({ form }: KeptForm) =>
  form.type === "campaign" ? "templateFormReminderCampaign" : "templateFormReminderSurvey";

export function tell(
  world: World,
  { form }: KeptForm,
  type: FormBadgeKey,
  originator = "",
  userIds: string[],
): void {
  const { id, templateId, flowState, notifications } = form;
  // The setting is looked up by the present state, so callers have to change flowState before they
  // tell anybody.
  if (flowState !== "INIT" && !notifications[flowState].badge) return;
  badgesOf(world).raise({ type, id, topType: "form", topId: templateId }, originator, userIds);
}

/** What somebody was told of forms before the demo began. After some days, people have seen it. */
export function formNewsBefore(forms: Forms, user: DemoUser, start: number): BadgeHistoryEntry[] {
  // Time and originator come from the last history entry, so a form needs at least one. With a
  // start on day 10, an entry of day 6 counts as seen, one of day 8 does not.
  const entryOf = (
    { form }: KeptForm,
    type: BadgeHistoryEntry["type"],
    createdAt = form.histories.at(-1)!.createdAt,
  ): BadgeHistoryEntry => ({
    type,
    id: form.id,
    topType: "form",
    topId: form.templateId,
    createdAt,
    originatorUserId: form.histories.at(-1)!.userId,
    seen: Date.parse(createdAt) < start - 3 * DAY,
  });
  const waiting = forms.waitingFor(user).flatMap((kept) => {
    const { sending } = forms.sendings.ofForm(kept) ?? {};
    const reminders = sending ? remindersDue(sending, 0, start) : [];
    return [
      entryOf(kept, "templateFormAssignment"),
      ...reminders.map((at) => entryOf(kept, reminderType(kept), at)),
    ];
  });
  const done = forms.all
    .filter(({ senderId, form }) => senderId === user.id && !form.config.multiple)
    .flatMap((kept) => {
      const { flowState, flowType } = kept.form;
      if (flowType === "LEVEL_ZERO") return [];
      if (flowState === "CONFIRM") return entryOf(kept, "templateFormConfirm");
      return flowState === "CANCEL" ? entryOf(kept, "templateFormCancel") : [];
    });
  return [...waiting, ...done].filter(({ createdAt }) => Date.parse(createdAt) < start);
}
