/*
 * Checks how MessageChangesService sends, edits, forwards and reacts when requests fail, get no
 * answer or end after a sign-out. A real GroupMessages holds the rows, while the back end and the
 * notifications are mocks that are set up anew before each test. Time is faked, so a delay passes
 * only when a test advances it. The tests then compare the rows of the group and the calls that
 * the mocks have received.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { NO_ANSWER, RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { DocumentCacheService } from "@/common/documents/document-cache.service";
import { GalleryCacheService } from "@/common/groups/gallery-cache.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { GroupMessages } from "./group-messages";
import type { Message } from "./message";
import { MessageChangesService } from "./message-changes.service";
import { MessagesCacheService } from "./messages-cache.service";
import { MessagesDataService } from "./messages-data.service";

// No frame is drawn here, so the wait for one ends at once.
vi.mock("@/base/utils/until-drawn", () => ({ untilDrawn: async () => undefined }));

const nothing = async () => [];
const create = vi.fn<(groupId: string, message: Message) => Promise<Message>>();
const react = vi.fn();
let group: GroupMessages;
/**
 * A plain object that the service reads again after each wait: a test signs out by raising the
 * number.
 */
let user: { signInNumber: number; getUserId: () => string };
let isOffline: boolean;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(vlRemoteLogger, "error").mockImplementation(() => undefined);
  create.mockReset();
  react.mockReset();
  isOffline = false;
  user = { signInNumber: 1, getUserId: () => "me" };
  // The source is empty, so the list holds only what the tests and the service put in.
  group = new GroupMessages({ newest: nothing, before: nothing, after: nothing, around: nothing });
  provide(UserService, user);
  provide(MessagesCacheService, { messagesOf: () => group });
  provide(MessagesDataService, { create, addReactionToMessage: react });
  const tell = () => undefined;
  provide(NotificationFactory, { showWithSpinner: tell, hide: tell, successWithLink: tell });
  // When this answers true, the service leaves out its second try.
  provide(ServerErrorService, { handleError: () => isOffline, report: () => undefined });
});

afterEach(() => vi.useRealTimers());

const saved = (message: Message) => ({ ...message, id: "m1", creationDate: 7 });
/**
 * Temporary ids are cut to "temp", since the rest is random; "m1" is short enough to stay whole.
 */
const states = () => group.messages.map(({ id, state }) => [id.slice(0, 4), state]);
const signs = () => create.mock.calls.map(([, { cmId }]) => cmId);
const send = () => inject(MessageChangesService).sendTextMessage("g1", "<p>Hi</p>");

test("what fails is sent once more by itself, under the same sign, and then waits for the person", async () => {
  create.mockRejectedValue(new Error("500"));
  const sending = send();
  expect(states()).toEqual([["temp", "sending"]]);
  // One millisecond before the delay of 1000 is over: the error shows already, but there was only
  // one request.
  await vi.advanceTimersByTimeAsync(999);
  expect([states(), create.mock.calls.length]).toEqual([[["temp", "error"]], 1]);
  await vi.advanceTimersByTimeAsync(60_000);
  await sending;
  // Exactly two requests, both with the sign of the first: a UUID without its hyphens, thus 32 hex
  // digits.
  expect(signs()).toEqual([expect.stringMatching(/^[\da-f]{32}$/), signs()[0]]);
  expect(states()).toEqual([["temp", "error"]]);

  create.mockImplementation(async (_, message) => saved(message));
  // The third request, now by hand, must carry the same sign as well, which is why the set of all
  // signs has one entry. The state is still "sent", as the two seconds until it is cleared have
  // not been advanced.
  await inject(MessageChangesService).retrySendMessage("g1", group.messages[0]!);
  expect([states(), new Set(signs()).size]).toEqual([[["m1", "sent"]], 1]);
});

test("without a line, nothing is tried again", async () => {
  isOffline = true;
  create.mockRejectedValue(new Error("offline"));
  await send();
  await vi.advanceTimersByTimeAsync(60_000);
  expect([states(), create.mock.calls.length]).toEqual([[["temp", "error"]], 1]);
});

test("an answer that comes after a sign-out changes nothing", async () => {
  // The number rises while the request is under way, so the answer belongs to an earlier sign-in
  // and the row stays as it was.
  create.mockImplementation(async (_, message) => {
    user.signInNumber++;
    return saved(message);
  });
  await send();
  expect(states()).toEqual([["temp", "sending"]]);
});

test("a document that is taken out of a message goes once that is saved, and a deleted message stays so", async () => {
  const forget = vi.fn();
  const deleteUnheld = vi.fn(async () => undefined);
  // Only the first call fails; later ones resolve.
  const editMessage = vi.fn().mockRejectedValueOnce(new Error("500"));
  provide(DocumentCacheService, { forget, deleteUnheld });
  provide(GalleryCacheService, { removeImage: forget });
  // `message` is declared further down. That works because the function reads it only when it is
  // called.
  const listSurround = vi.fn(async () => [message]);
  provide(MessagesDataService, { editMessage, listSurround });
  const gone = vi.fn(async () => undefined);
  provide(NotificationFactory, { success: () => undefined, gone });
  const message = {
    id: "m1",
    messageType: "TEXT",
    documentEmbeddedGalleryIds: ["a", "b"],
    imageEmbeddedGalleryIds: ["p"],
  } as unknown as Message;
  group.receive(message);
  const edited = {
    content: "Look",
    documentEmbeddedGalleryIds: ["b"],
    imageEmbeddedGalleryIds: [],
  };
  const edit = () =>
    inject(MessageChangesService).editMessage("g1", message, async (load) => {
      await load();
      return edited;
    });
  // After a failed save nothing may be deleted or forgotten, as the stored message still holds its
  // attachments.
  expect([await edit(), deleteUnheld.mock.calls, forget.mock.calls]).toEqual([false, [], []]);
  // The message had "a" and "b" and the new text keeps "b", so only "a" is handed over for
  // deletion.
  expect([await edit(), deleteUnheld.mock.calls]).toEqual([true, [["g1", ["a"]]]]);
  // One mock stands for both caches, so this list shows their calls together, in the order in
  // which they came.
  expect(forget.mock.calls).toEqual([["p"], ["a"], [["p", "a"]]]);

  // It was deleted in another window.
  const remains = { systemMessage: true, content: '{"type":"MESSAGE_DELETED"}' };
  // Two ways to be gone: the back end still has a row that is marked as deleted, or it has none.
  for (const around of [[{ ...message, ...remains }], []]) {
    listSurround.mockResolvedValueOnce(around);
    expect(await edit()).toBe(false);
  }
  // Both attempts were told as gone, and neither reached the back end: the two edits counted here
  // are the earlier ones.
  expect([gone, editMessage].map(({ mock }) => mock.calls.length)).toEqual([2, 2]);
});

test("a message is forwarded again where it has not arrived, and only there", async () => {
  const message = { id: "m1", userId: "kim", creationDate: 5 } as Message;
  const target = [{ group: { id: "g2", rapid: true } }] as GroupWrapper[];
  const forwardMessage = vi.fn(async () => Promise.reject(new Error("No answer")));
  const record = { originatorUserId: "kim", originatorCreateAt: 5, content: "Look" };
  const said = (id: string, creationDate: number) =>
    ({ id, userId: "me", creationDate, forward: record }) as Message;
  // Long ago, in a group that is not open here.
  let arrived = [said("m0", 7)];
  provide(MessagesDataService, { forwardMessage, listNew: async () => arrived });
  const forward = (comment: string) =>
    inject(MessageChangesService).forwardMessage("g1", message, target, comment);
  // The stored forward has the same content, but its time is 7, long before these attempts. It
  // must not count as their arrival, so each attempt sends a request.
  expect([await forward("Look"), await forward("Look")]).toEqual([false, false]);
  expect(forwardMessage).toHaveBeenCalledTimes(2);
  arrived = [said("m2", Date.now())];
  // The first finds its own forward of just now and succeeds without a request. The second has
  // another comment, so it is sent and fails. That makes three requests in all.
  expect([await forward("Look"), await forward("Look!")]).toEqual([true, false]);
  expect(forwardMessage).toHaveBeenCalledTimes(3);
});

test.each([
  {
    what: "has arrived",
    stored: { "👍": [{ userId: "me" }] } as Message["userReactionTypesDetails"],
  },
  { what: "was lost, too", stored: {} },
])("a reaction without an answer shows what is stored: it $what", async ({ stored }) => {
  const message = { id: "m1", cmId: "c1", content: "", userReactionTypesDetails: {} } as Message;
  group.receive(message);
  const listSurround = async () => [{ ...message, userReactionTypesDetails: stored }];
  // Without an answer nobody knows whether the reaction was stored, so the service has to load the
  // message to find out.
  react.mockRejectedValue(new RequestFailure(NO_ANSWER, undefined, {}, { method: "PUT", url: "" }));
  provide(MessagesDataService, { addReactionToMessage: react, listSurround });
  await inject(MessageChangesService).toggleReactionToMessage("g1", message, "👍");
  expect(group.find("m1")!.userReactionTypesDetails).toEqual(stored);
});

test("a reaction that was refused goes, and leaves those that came meanwhile", async () => {
  const message = { id: "m1", cmId: "c1", content: "", userReactionTypesDetails: {} } as Message;
  group.receive(message);
  react.mockImplementation(async () => {
    // This happens while the request is under way: kim reacts with the same emoji before the
    // refusal comes.
    group.change("m1", {
      userReactionTypesDetails: { "👍": [{ userId: "me" }, { userId: "kim" }] },
    });
    // A refusal with status 400 is an answer, so the person's own reaction can go without loading
    // anything.
    throw new RequestFailure(400, undefined, {}, { method: "PUT", url: "" });
  });
  await inject(MessageChangesService).toggleReactionToMessage("g1", message, "👍");
  expect(group.find("m1")!.userReactionTypesDetails).toEqual({ "👍": [{ userId: "kim" }] });
});
