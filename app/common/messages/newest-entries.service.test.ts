/*
 * Checks what NewestEntriesService writes into group wrappers: the text, the author and the date
 * of the newest entry. Messages come from two mocked calls, one for the latest of all groups and
 * one for the search further back within a group. A test starts a load through refresh, follow or
 * an event, then reads the wrapper. Names and searches go on after the load itself, which is why
 * many checks wait until the expected state appears.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { reactive } from "vue";
import { appEvents } from "@/base/events/app-events";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { UserCacheService } from "@/common/users/user-cache.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { inject, provide } from "@/registry";
import type { Message } from "./message";
import { MessagesDataService } from "./messages-data.service";
import { NewestEntriesService } from "./newest-entries.service";
import { deletedContent } from "./system-message";

/**
 * Dates are in milliseconds, so the default of 1000 appears as 1970-01-01T00:00:01.000Z in
 * newestBadgeDate.
 */
const message = (content: string, changes: Partial<Message> = {}) =>
  ({
    id: "m1",
    userId: "Ann",
    creationDate: 1000,
    messageType: "TEXT",
    content,
    ...changes,
  }) as Message;

let wrapper: GroupWrapper;
let company: { hasGroups: boolean };
const listLatestMessagesForGroups = vi.fn(async (): Promise<Record<string, Message>> => ({}));
const listNew = vi.fn<MessagesDataService["listNew"]>();

beforeEach(() => {
  // Forgets the calls, but not an answer set with mockResolvedValue. Calls of listNew are not
  // cleared here, so the test that counts them resets that mock itself.
  listLatestMessagesForGroups.mockClear();
  wrapper = { group: { id: "g1" } } as GroupWrapper;
  company = reactive({ hasGroups: true });
  provide(GroupCacheService, {
    // A getter on reactive data, so that the watch in the service notices when the value changes.
    get isIncluded() {
      return company.hasGroups;
    },
    getGroupWrappers: () => [wrapper],
    getGroupWrapper: () => wrapper,
    doGroupsExist: async () => true,
  });
  provide(MessagesDataService, { listLatestMessagesForGroups, listNew });
  provide(UserCacheService, {
    plainUsers: {},
    // With plainUsers empty, no author is known at first. The service has to fetch each one here,
    // and gets the id back as the name.
    getUser: async (id) => ({ smallProfile: { userDisplayName: id } }) as UserWrapper,
  });
});

const system = (content: string) => message(content, { systemMessage: true });

// The type "constructor" must find no text: events are looked up in a Map, where a plain object
// would answer with an inherited function. Content that is not JSON must not throw either.
test.each([
  { sent: message("<p>See <b>you</b></p><p>at 8</p>"), text: "See you at 8" },
  { sent: message("<p></p>"), text: "dashboard.newest_entry.label.document_or_image_sent" },
  {
    sent: message("d1", { messageType: "VOICE" }),
    text: "dashboard.newest_entry.label.voicemessage_sent",
  },
  { sent: system('{"type":"EVENT_NEW"}'), text: "dashboard.newest_entry.label.event_poll_new" },
  { sent: system('{"type":"constructor"}'), text: "" },
  { sent: system("broken"), text: "" },
])("lists show $sent.content as $text", async ({ sent, text }) => {
  listLatestMessagesForGroups.mockResolvedValueOnce({ g1: sent });
  await inject(NewestEntriesService).refresh();
  // Nobody awaits the fetching of the author's name, so refresh may be done before it; this gives
  // it one more turn.
  await Promise.resolve();
  expect(wrapper).toMatchObject({
    newestEntry: { text, author: "Ann" },
    newestBadgeDate: "1970-01-01T00:00:01.000Z",
  });
});

test("before answers to an invitation, the last words stand there, and none that were deleted", async () => {
  const answer = system('{"type":"EVENT_UPDATED_FINALIZED_PARTICIPATION_STATE_ACCEPTED"}');
  const answers = Array.from({ length: 9 }, () => answer);
  const words = message("See you at 9", { userId: "Bo", creationDate: 500 });
  wrapper.newestEntry = { text: "See you at 8", author: "Bo" };
  listLatestMessagesForGroups.mockResolvedValue({ g1: answer });
  // Answers the last messages, as many as are asked for. The first 5 are all answers to the
  // invitation, so the search asks again for 100, gets all ten and finds the words at the front.
  listNew.mockImplementation(async (_, count) => [words, ...answers].slice(-count));
  inject(NewestEntriesService).follow();
  // The date remains that of the answer, 1000: words from 500 do not turn it back, as the service
  // only moves it forward.
  await vi.waitFor(() =>
    expect(wrapper).toMatchObject({
      newestEntry: { text: "See you at 9", author: "Bo" },
      newestBadgeDate: "1970-01-01T00:00:01.000Z",
    }),
  );

  // A deleted message ends the search like any other that is shown, but has no text. The old words
  // give way to an empty entry.
  listNew.mockResolvedValue([system(deletedContent), ...answers]);
  // This event makes the service forget that it has searched this group. Otherwise the unchanged
  // message id would hold off a new search for 60 seconds.
  appEvents.emit("badges:groups", { id: "g1", grown: [] });
  await vi.waitFor(() => expect(wrapper.newestEntry?.text).toBe(""));
});

test("a list asks for the last words of few groups at once, the newest first, and for none twice", async () => {
  const ids = Array.from({ length: 30 }, (_, number) => `g${number}`);
  const wrappers = ids.map((id) => ({ group: { id } }) as GroupWrapper);
  provide(GroupCacheService, {
    isIncluded: true,
    getGroupWrappers: () => wrappers,
    getGroupWrapper: (id) => wrappers.find(({ group }) => group.id === id),
    doGroupsExist: async () => true,
  });
  const joined = system('{"type":"GROUP_INVITATION_JOINED"}');
  listLatestMessagesForGroups.mockResolvedValue(
    Object.fromEntries(ids.map((id, number) => [id, { ...joined, creationDate: number }])),
  );
  // One call for each group is enough, because the first answer already holds a message that is
  // shown.
  listNew.mockReset().mockResolvedValue([message("Hello")]);
  const entries = inject(NewestEntriesService);
  // A search takes at most 20 groups. The second round skips those without counting them and asks
  // for the remaining 10, which makes 30 calls in all.
  for (const asked of [20, 30]) {
    const stop = entries.follow();
    await vi.waitFor(() => expect(listNew).toHaveBeenCalledTimes(asked));
    stop();
  }
  entries.follow();
  await entries.refresh();
  // The third round added no call. The creation dates rise with the number, so the newest first
  // means from g29 down to g0.
  expect(listNew.mock.calls.map(([id]) => id)).toEqual(ids.toReversed());
});

test("a reaction that came after the last message stands in its place", async () => {
  // Two seconds, against one for the message: only a reaction later than the last message replaces
  // it, and then its originator is the author.
  const reaction = { id: "m1", createdAt: "1970-01-01T00:00:02Z", originatorUserId: "Bo" };
  const values = [{ ...reaction, payload: { type: "🎉" } }];
  wrapper.badgesFromServer = {
    lastModifiedDisplay: "",
    messageReactionNew: { lastModified: "", values },
  };
  listLatestMessagesForGroups.mockResolvedValueOnce({ g1: message("Done") });
  inject(NewestEntriesService).follow();
  await vi.waitFor(() =>
    expect(wrapper.newestEntry).toEqual({ text: "🎉 common.label.new_reaction", author: "Bo" }),
  );
});

test("a list that is there before the company is known gets its entries with it", async () => {
  company.hasGroups = false;
  inject(NewestEntriesService).follow();
  // The list already counts as being in front, but refresh returns early while isIncluded is
  // false.
  expect(listLatestMessagesForGroups).not.toHaveBeenCalled();
  company.hasGroups = true;
  await vi.waitFor(() => expect(listLatestMessagesForGroups).toHaveBeenCalled());
});

test("entries follow what is new while a list is in front, and survive a failure", async () => {
  vi.spyOn(vlRemoteLogger, "error").mockImplementation(() => {});
  const news = () => appEvents.emit("badges:groups", { id: "g1", grown: [] });
  const entries = inject(NewestEntriesService);
  // No list follows yet, so the event must not load anything.
  news();
  expect(listLatestMessagesForGroups).not.toHaveBeenCalled();

  listLatestMessagesForGroups.mockRejectedValueOnce(new Error("broken"));
  const stop = entries.follow();
  await vi.waitFor(() =>
    expect(wrapper.newestEntry).toEqual({ text: "common.label.loading_error" }),
  );
  listLatestMessagesForGroups.mockResolvedValueOnce({ g1: message("Hello") });
  news();
  await vi.waitFor(() => expect(wrapper.newestEntry?.text).toBe("Hello"));
  // This failure meets an existing entry. The error text only fills a wrapper that has none, so
  // "Hello" stays.
  listLatestMessagesForGroups.mockRejectedValueOnce(new Error("broken"));
  await entries.refresh();
  expect(wrapper.newestEntry?.text).toBe("Hello");

  stop();
  news();
  // Three loads: the failed one from follow, the good one after the news, and the failed refresh.
  // The news after stop adds none.
  expect(listLatestMessagesForGroups).toHaveBeenCalledTimes(3);
  const own = { groupId: "g1", message: message("On my way", { creationDate: 2000 }) };
  // A message that was just sent is shown straight from the event, without a request and even
  // while no list is in front.
  appEvents.emit("message:new-message-sent", own);
  expect(wrapper.newestEntry?.text).toBe("On my way");
});
