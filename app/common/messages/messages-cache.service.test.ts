/*
 * Exercises the cache of group messages against small stubs of the socket, the data service and
 * the group cache. Each test provides its stubs before it injects the cache, because the cache
 * fetches the socket and the data service while it is constructed. The tests then drive it by its
 * own methods, by app events or by an event of the window, and read the outcome from the stubs,
 * the returned message lists and the storage of unsent messages.
 */
import { expect, test, vi } from "vitest";
import { effectScope } from "vue";
import { appEvents } from "@/base/events/app-events";
import { RequestFailure, TIMED_OUT } from "@/base/requests/http-client";
import { ActiveItems } from "@/base/router/active-items";
import { storedEntry } from "@/base/storage/stored-entry";
import { kept } from "@/base/storage/writing";
import { wait } from "@/base/utils/wait";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { inject, provide } from "@/registry";
import type { ChatMessage } from "./message";
import { MessagesCacheService } from "./messages-cache.service";
import { MessagesDataService } from "./messages-data.service";
import { MessagesWebsocketService } from "./messages-websocket.service";

/**
 * The mock factory below is moved above the imports, so the set it uses has to be hoisted as well.
 */
const openWindows = vi.hoisted(() => new Set<string>());
vi.mock("@/base/storage/open-windows", () => ({
  nameOfWindow: () => "this one",
  // Hands out the same set each time, so a test opens or closes another window by changing it.
  otherOpenWindows: async () => openWindows,
}));

test("whoever has left a group hears no more of what is written there", () => {
  const close = vi.fn();
  provide(GroupCacheService, {});
  provide(MessagesWebsocketService, { groupId: "g1", close });
  inject(MessagesCacheService);
  appEvents.emit("group:clearcache", { groupId: "g2" });
  expect(close).not.toHaveBeenCalled();
  appEvents.emit("group:clearcache", { groupId: "g1" });
  expect(close).toHaveBeenCalledOnce();
});

test("whoever looks at something of another group hears of that, and then of the former one again", () => {
  const socket = {
    groupId: "g1",
    // The cache reads the group of the line back from the socket, so the stub must take it over.
    // Otherwise `end` would find that g2 has no line and return early.
    connectToGroup: ({ groupId = "" }) => (socket.groupId = groupId),
  };
  provide(GroupCacheService, {});
  provide(MessagesWebsocketService, socket as never);
  const cache = inject(MessagesCacheService);
  const end = cache.listenMeanwhile("g2");
  expect(socket.groupId).toBe("g2");
  end();
  expect(socket.groupId).toBe("g1");

  const endLater = cache.listenMeanwhile("g2");
  // With g2 as the active item, the group to go back to is g2 itself, so ending must leave the
  // line alone.
  inject(ActiveItems).open({ groupId: "g2" });
  endLater();
  expect(socket.groupId).toBe("g2");
});

test("what is on its way is written down from the first message on, also when the screen is gone", () => {
  provide(GroupCacheService, { getGroupWrapper: () => undefined });
  const screen = effectScope();
  const messages = screen.run(() => inject(MessagesCacheService).messagesOf("g1"))!;
  // Stopping the scope would also stop a watcher that belonged to it. The one that writes messages
  // down runs in the detached scope of the cache.
  screen.stop();
  const text = { id: "temp_id_a", cmId: "a", content: "Gate 4", state: "sending" };
  const voice = { ...text, id: "temp_id_b", cmId: "b", localFile: new File([], "voice.mp4") };
  for (const message of [text, voice]) messages.receive(message as ChatMessage);
  // Nothing is awaited, since the watcher runs synchronously with each change. The keys are the
  // `cmId`s, not the temporary ids.
  expect([...kept.unwritten("unsavedMessages").parts.keys()]).toEqual(["a", "b"]);
});

test("what a window could not send before it was closed, another one shows", async () => {
  const wrapper = {} as GroupWrapper;
  const unsaved = storedEntry<object>("unsavedMessages");
  provide(GroupCacheService, { getGroupWrapper: () => wrapper });
  provide(MessagesWebsocketService, { groupId: "g1" });
  provide(MessagesDataService, { listNew: async () => [] });
  const cache = inject(MessagesCacheService);
  expect(cache.open("g1").messages).toEqual([]);

  const message = { id: "temp_id_a", cmId: "a", content: "Gate 4", state: "sending" };
  // Written as another window would leave it, with that window as the sender.
  unsaved.value = { a: { groupId: "g1", message, sender: "other" } };
  openWindows.add("other");
  const { messages } = cache.open("g1");
  await wait(0);
  // While the sender is still open, its message may yet go out, so it isn't shown here.
  expect([messages, cache.messagesOf("g1").messages]).toEqual([[], []]);
  openWindows.clear();
  cache.open("g1");
  await wait(0);
  // Once the sender is gone nobody goes on sending, so "sending" has become "error".
  expect(cache.messagesOf("g1").messages).toEqual([{ ...message, state: "error" }]);
  expect(wrapper.isMessageSendError).toBe(true);

  cache.messagesOf("g1").remove(message.id);
  expect(unsaved.value).toEqual({});
});

test("messages that nobody answered for are asked for again while the group is open", async () => {
  const written = { id: "m1", cmId: "a", content: "Gate 4", creationDate: 1 } as ChatMessage;
  const unanswered = new RequestFailure(TIMED_OUT, undefined, {}, { method: "GET", url: "" });
  const listNew = vi.fn().mockRejectedValueOnce(unanswered).mockResolvedValue([written]);
  const getOrLoadGroupWrapper = vi.fn(async () => undefined);
  provide(GroupCacheService, { getGroupWrapper: () => undefined, getOrLoadGroupWrapper });
  provide(MessagesWebsocketService, { groupId: "g3" });
  provide(MessagesDataService, { listNew });
  const cache = inject(MessagesCacheService);
  const messages = cache.open("g3");
  await cache.catchUp("g3");
  // A timeout while the group is open leads to a second try, without asking for the group itself.
  expect([messages.messages, getOrLoadGroupWrapper.mock.calls]).toEqual([[written], []]);

  // Whoever opens it later is not told at first that this failed, which is asked anew.
  listNew.mockRejectedValueOnce(new Error("Out of order"));
  await cache.catchUp("g3");
  expect(getOrLoadGroupWrapper).toHaveBeenCalledWith("g3", true);
  // The order matters: both are the same object, and `open` clears the failed status that is read
  // first.
  expect([messages.status, cache.open("g3").status]).toEqual(["messages_loading_error", undefined]);
});

test("what was written while the line was down is news, but not what a group has had before it was opened", async () => {
  const write = (id: string, changes: Partial<ChatMessage> = {}) =>
    written.push({
      id,
      cmId: id,
      userId: "ada",
      creationDate: written.length + 1,
      ...changes,
    } as ChatMessage);
  const joined = (memberId: string) => ({
    systemMessage: true,
    content: JSON.stringify({
      type: "GROUP_INVITATION_JOINED",
      value: { memberId, lastModifiedBy: "ada" },
    }),
  });
  const written: ChatMessage[] = [];
  provide(GroupCacheService, { getGroupWrapper: () => undefined });
  provide(MessagesWebsocketService, { groupId: "g4" });
  // Answers with a copy, so that later writes don't alter a list already handed out.
  provide(MessagesDataService, { listNew: async () => [...written] });
  const changed: string[] = [];
  const stop = appEvents.on("update:members-changed", ({ userId }) => changed.push(userId));
  const cache = inject(MessagesCacheService);
  write("m1");
  const messages = cache.open("g4");
  // The first catch-up only marks the group as followed, so m1 counts as no news.
  await cache.catchUp("g4");
  write("m2", joined("tom"));
  await cache.catchUp("g4");
  expect([changed, messages.firstNewId]).toEqual([["tom"], undefined]);

  // Whoever was without a line goes on where they stopped.
  window.dispatchEvent(new Event("offline"));
  write("m3", joined("eva"));
  write("m4");
  write("m5");
  await cache.catchUp("g4");
  await cache.catchUp("g4");
  // The second catch-up doesn't announce eva again. The mark stands at m4, not at the notice m3
  // before it.
  expect([changed, messages.firstNewId]).toEqual([["tom", "eva"], "m4"]);
  stop();
});
