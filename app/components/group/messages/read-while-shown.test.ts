/*
 * Follows one chat through `readWhileShown` with fake timers and a mocked badge service: first a
 * changed count, then incoming messages, then leaving the chat. A call with only the chat comes
 * from the count, one with `true` from a message or from leaving.
 */
import { expect, test, vi } from "vitest";
import { effectScope, nextTick, reactive, shallowRef } from "vue";
import { appEvents } from "@/base/events/app-events";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import type { Message } from "@/common/messages/message";
import { provide } from "@/registry";
import { readWhileShown } from "./read-while-shown";

test("what is counted or written while a chat is in front is read, and the back end soon knows", async () => {
  vi.useFakeTimers();
  const resetBadgeMessages = vi.fn();
  provide(BadgeResetService, { resetBadgeMessages });
  provide(VlUpdateService, { onResumeOrOnline: () => () => {} });
  const badges = { messageSum: 0, messageReactionSum: 0 };
  const chat = reactive({ group: { id: "chat" }, badges }) as GroupWrapper;
  const shown = shallowRef<GroupWrapper | undefined>(chat);
  const scope = effectScope();
  scope.run(() => readWhileShown(() => shown.value));
  // The first look runs at once, but with both counts at 0 there is nothing to reset.
  expect(resetBadgeMessages).not.toHaveBeenCalled();

  // Another window changes the numbers in place.
  Object.assign(chat.badges!, { messageSum: 1 });
  // The watcher reacts only after a tick.
  await nextTick();
  expect(resetBadgeMessages.mock.lastCall).toEqual([chat]);

  resetBadgeMessages.mockClear();
  const write = (groupId: string) =>
    appEvents.emit("message:received", { groupId, message: {} as Message });
  for (const groupId of ["chat", "chat", "other"]) write(groupId);
  // Goes past the wait of 1000 ms. The two messages for this chat end in one call, and the one for
  // "other" in none.
  await vi.advanceTimersByTimeAsync(1500);
  expect(resetBadgeMessages.mock.calls).toEqual([[chat, true]]);

  write("chat");
  // Leaving before the wait is over drops the timer and tells at once, so the total is two calls
  // and not three.
  shown.value = undefined;
  await vi.advanceTimersByTimeAsync(1500);
  expect(resetBadgeMessages.mock.calls).toEqual(Array(2).fill([chat, true]));
  scope.stop();
});
