/*
 * Hands a form out to many recipients and keeps how far each has got. `send` replaces the sender's
 * one form with a copy per recipient, and every copy carries the sending's `refId` as its
 * `multipleRefId`, which is how the two sides find each other again. `note` and `ofForm` go from a
 * form to its sending, `followClock` from a sending to its unfinished forms. What a person is
 * shown of a sending depends on `mayFollow`.
 */
import type { FormSending } from "../../app/common/forms/form";
import { remove } from "../lists";
import { reaches } from "../user/people";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import { reminderType, remindersDue, tell } from "./form-news";
import type { Forms } from "./forms";
import { isDone, type KeptForm, type KeptSending, Refusal } from "./kept";
import { isOpenTo } from "./recipients";

/** The campaigns and surveys that were sent, and how far their recipients have got. */
export class Sendings {
  readonly all: KeptSending[] = [];
  private lastLook = Date.now();

  constructor(
    private readonly forms: Forms,
    private readonly world: World,
  ) {}

  of(templateId: string, user: DemoUser): FormSending[] {
    return this.all
      .filter(({ sending }) => sending.templateId === templateId)
      .filter((kept) => this.mayFollow(kept, user) || kept.states.has(user.id))
      .map((kept) => this.showTo(kept, user));
  }

  showTo(kept: KeptSending, user: DemoUser): FormSending {
    const mayFollow = this.mayFollow(kept, user);
    // Filters and maps at once, as `flatMap` drops empty arrays: with u1 read and u2 unread,
    // `inState("read")` gives `["u1"]`.
    const inState = (state: string) =>
      [...kept.states].flatMap(([userId, one]) => (one.state === state ? userId : []));
    const statistic = {
      unread: inState("unread"),
      read: inState("read"),
      inWork: inState("inWork"),
      confirm: inState("confirm"),
      cancel: inState("cancel"),
    };
    // Spreading `false` adds nothing, so a mere recipient gets an answer without any `statistic`
    // key.
    return {
      ...kept.sending,
      ...(mayFollow && { statistic }),
      currentUserHasPermissionToExport: mayFollow,
    };
  }

  get(refId: string): KeptSending {
    const found = this.all.find(({ sending }) => sending.refId.id === refId);
    if (!found) throw new Refusal(404);
    return found;
  }

  /** Only for whoever has sent it, and those who may send others like it. */
  getToChange(refId: string, user: DemoUser): KeptSending {
    const kept = this.get(refId);
    // Refuses with 404 by itself if the user's company has no such template, even for the sender.
    const { template } = this.forms.templates.get(kept.sending.templateId, user);
    const mayChange =
      kept.senderId === user.id || isOpenTo(this.world, template.startRestriction, user);
    if (!mayChange) throw new Refusal(403);
    return kept;
  }

  /** Each recipient gets a form of their own, with what the sender has filled in. */
  send(
    kept: KeptForm,
    userIds: string[],
    sender: DemoUser,
    preview: boolean,
    sentAt = new Date().toISOString(),
  ): KeptSending {
    const { form } = kept;
    // Shared by the sending and all copies below; comparisons go by its `id`.
    const refId = { id: this.forms.newId("s") };
    const { id: formId, templateId, title, description, items, reminder, anonymous } = form;
    // `states` holds one entry per user id, whereas the loop below makes a form per list entry, so
    // `userIds` must name nobody twice. An anonymous sender is missing from `sentBy` but stays in
    // `senderId`, which `mayFollow` needs.
    const sending: KeptSending = {
      tenantKey: sender.tenantKey,
      senderId: sender.id,
      followers: form.recipients?.CONFIRM?.[0]?.restriction,
      states: new Map(userIds.map((id) => [id, { state: "unread", times: { UNREAD: sentAt } }])),
      sending: {
        refId,
        formId,
        templateId,
        type: form.type as FormSending["type"],
        title,
        description,
        items,
        preview,
        reminder,
        closed: false,
        sentAt,
        sentBy: anonymous.INIT ? undefined : sender.id,
        anonymous,
      },
    };
    this.all.push(sending);
    remove(this.forms.all, (one) => one === kept);
    // Each recipient needs a clone, or the answers of one would show up in the forms of the
    // others. The history entry takes `sentBy` and not the sender's id, so that it keeps an
    // anonymous sender unnamed too.
    for (const userId of userIds) {
      this.forms.all.push({
        tenantKey: sender.tenantKey,
        senderId: sender.id,
        assigneeIds: new Set([userId]),
        form: {
          ...structuredClone(form),
          id: this.forms.newId("f"),
          flowState: "L1",
          multipleRefId: refId,
          preview,
          histories: [
            ...form.histories,
            { from: "INIT", to: "L1", userId: sending.sending.sentBy, createdAt: sentAt },
          ],
        },
      });
    }
    return sending;
  }

  /** Reminders come by themselves. */
  followClock(): void {
    // Each look begins where the last one ended, and the end is fixed before the loop, so that all
    // sendings are measured by the same stretch of time.
    const from = this.lastLook;
    this.lastLook = Date.now();
    for (const { sending, senderId } of this.all) {
      if (sending.closed || remindersDue(sending, from, this.lastLook).length === 0) continue;
      for (const kept of this.forms.all) {
        const { form, assigneeIds } = kept;
        const isWaiting = form.multipleRefId?.id === sending.refId.id && !isDone(form);
        if (isWaiting) tell(this.world, kept, reminderType(kept), senderId, [...assigneeIds]);
      }
    }
  }

  /** Nobody goes back. */
  note(kept: KeptForm, userId: string, state: "read" | "inWork" | "confirm" | "cancel"): void {
    const found = this.ofForm(kept)?.states.get(userId);
    // The position is the rank: "inWork" (2) after "confirm" (3) is dropped, and so is a repeat,
    // which keeps the first time noted. "cancel" (4) may still follow "confirm". Forms that were
    // never sent and people who are no recipients are passed over silently.
    const order = ["unread", "read", "inWork", "confirm", "cancel"];
    if (!found || order.indexOf(state) <= order.indexOf(found.state)) return;
    found.state = state;
    found.times[state.toUpperCase()] = new Date().toISOString();
  }

  ofForm({ form }: KeptForm): KeptSending | undefined {
    return this.all.find(({ sending }) => sending.refId.id === form.multipleRefId?.id);
  }

  mayFollow({ senderId, followers }: KeptSending, user: DemoUser): boolean {
    return senderId === user.id || Boolean(followers && reaches(this.world, followers, user));
  }
}
