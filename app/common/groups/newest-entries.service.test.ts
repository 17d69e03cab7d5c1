/*
 * Checks how the newest message of a group becomes the line, author and date that lists show. The
 * fakes are provided before the service is injected. Each test sets the next answer for the
 * messages, refreshes, and reads the result from the shared wrapper, which the service fills in
 * place.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import type { Message } from "@/common/messages/message";
import { MessagesDataService } from "@/common/messages/messages-data.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { inject, provide } from "@/registry";
import { GroupCacheService } from "./group-cache.service";
import type { GroupWrapper } from "./group-wrapper";
import { NewestEntriesService } from "./newest-entries.service";

const message = (content: string, changes: Partial<Message> = {}) =>
  ({ userId: "Ann", creationDate: 1000, messageType: "TEXT", content, ...changes }) as Message;

let wrapper: GroupWrapper;
/**
 * Unless a test queues something else, the answer is empty: no group has a message.
 */
const listLatestMessagesForGroups = vi.fn(async (): Promise<Record<string, Message>> => ({}));

beforeEach(() => {
  listLatestMessagesForGroups.mockClear();
  // The service writes into the wrapper, so each test needs a new one. getGroupWrappers reads the
  // variable when it is called.
  wrapper = { group: { id: "g1" } } as GroupWrapper;
  provide(GroupCacheService, {
    getGroupWrappers: () => [wrapper],
    doGroupsExist: async () => true,
  });
  provide(MessagesDataService, { listLatestMessagesForGroups });
  provide(UserCacheService, {
    getUser: async (id) => ({ smallProfile: { userDisplayName: id } }) as UserWrapper,
  });
});

const system = (content: string) => message(content, { systemMessage: true });

// Tags go, and paragraphs are parted by a space. An empty text stands for a sent file.
// "constructor" is a name that plain objects inherit, so looking it up as a type must not find
// anything, and content that is not JSON must give an empty text instead of an error.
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
  await inject(NewestEntriesService).refreshIfOutdated();
  // Lets one more microtask run before the wrapper is looked at, since getUser answers with a
  // promise, too.
  await Promise.resolve();
  expect(wrapper).toMatchObject({
    newestEntry: { text, author: "Ann" },
    newestBadgeDate: "1970-01-01T00:00:01.000Z",
  });
});

test("what could not be loaded is asked for by the next list", async () => {
  vi.spyOn(vlRemoteLogger, "error").mockImplementation(() => {});
  listLatestMessagesForGroups.mockRejectedValueOnce(new Error("broken"));
  const entries = inject(NewestEntriesService);
  await entries.refreshIfOutdated();
  expect(wrapper.newestEntry).toEqual({ text: "common.label.loading_error" });
  // The second refresh asks again, gets the empty default answer and clears the error. The third
  // finds nothing outdated, so there are two requests and not three.
  await entries.refreshIfOutdated();
  await entries.refreshIfOutdated();
  expect(wrapper.newestEntry).toBeUndefined();
  expect(listLatestMessagesForGroups).toHaveBeenCalledTimes(2);
});
