import { beforeEach, expect, test, vi } from "vitest";
import { reactive } from "vue";
import { appEvents } from "@/base/events/app-events";
import { appRouter } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import type { Message } from "@/common/messages/message";
import { installFakeBridge } from "@/device/fake-bridge";
import { inject, provide } from "@/registry";
import type { BadgesFromServer, BadgesResponse, BadgeTypeEntry } from "./badge";
import { BadgeCacheService } from "./badge-cache.service";
import { BadgeDataService } from "./badge-data.service";
import { type BadgeOwner, badgeOwners } from "./badge-owners";
import { BadgeResetService } from "./badge-reset.service";

let team: GroupWrapper;
let groups: GroupWrapper[];
let answers: { answer: (response: BadgesResponse) => void; fail: () => void }[];
let calls: string[];
let failures: Set<string>;

const items = (count: number, from = 1): BadgeTypeEntry => ({
  lastModified: `2026-12-0${from + count}`,
  values: Array.from({ length: count }, (_, index) => ({
    id: `m${from + index}`,
    createdAt: `2026-12-0${from + index}`,
  })),
});
const record = (fields: Partial<BadgesFromServer> = {}): BadgesFromServer => ({
  lastModifiedDisplay: "2026-12-01",
  groupSeen: true,
  groupUnread: false,
  ...fields,
});
const said = (fields?: Partial<BadgesFromServer>): BadgesResponse => ({
  badges: { team: record(fields) },
});

function call(name: string) {
  return async (...details: unknown[]) => {
    const text = [name, ...details].join(" ");
    calls.push(text);
    if (failures.has(name)) throw new Error("offline");
  };
}

/** The back end answers the question that waits for it, or the next one. */
async function load(response: BadgesResponse): Promise<void> {
  if (answers.length === 0) inject(BadgeCacheService).reload();
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  const loaded = inject(BadgeCacheService)["load"].run();
  answers.shift()!.answer(response);
  await loaded;
}

beforeEach(() => {
  team = reactive({ group: { id: "team" } }) as GroupWrapper;
  [groups, answers, calls, failures] = [[team], [], [], new Set()];
  provide(UserService, { signInNumber: 1, signedIn: () => true });
  provide(GroupCacheService, {
    getGroupWrapper: (id: string) => groups.find(({ group }) => group.id === id),
    getGroupWrappers: () => groups,
  });
  provide(BadgeDataService, {
    loadBadgesForUser: () =>
      new Promise((answer, reject) =>
        answers.push({ answer, fail: () => reject(new Error("offline")) }),
      ),
    resetAllBadges: async () => said(),
    resetGroupBadge: call("reset"),
    resetGroupEventBadge: call("event"),
    markGroupAsUnread: call("unread"),
  });
});

test("what is new is counted and told once; what a group begins with is no news", async () => {
  const news = vi.fn();
  appEvents.on("badges:groups", news);
  await load(said({ messageNew: items(2), eventUpdatedVotePoll: items(1), groupUnread: true }));
  expect(team.badges).toMatchObject({ messageSum: 2, eventSum: 1, groupUnread: true, sum: 4 });
  expect(news).not.toHaveBeenCalled();

  const next = said({ messageNew: items(3), eventUpdatedVotePoll: items(1), groupUnread: true });
  await load(next);
  await load(next);
  expect(news.mock.calls).toEqual([[{ id: "team", grown: ["messageSum", "sum"] }]]);
});

test("only those events, files and members are told of that are new since the last answer", async () => {
  const documents = vi.fn();
  const members = vi.fn();
  appEvents.on("badges:documents:new", documents);
  appEvents.on("badges:member:changed", members);
  await load(said({ groupSeen: false, memberNew: items(2), galleryDocumentNew: items(1) }));
  await load(said({ memberNew: items(3), galleryDocumentNew: items(2) }));
  expect(documents.mock.calls.map(([{ galleryId }]) => galleryId)).toEqual(["m1", "m2"]);
  expect(members.mock.calls.map(([{ memberId }]) => memberId)).toEqual(["m3"]);
});

test("badges of an unknown group make its cache look for it, again only when they change", async () => {
  const unknown = vi.fn();
  appEvents.on("group:new", unknown);
  for (const date of ["2026-12-01", "2026-12-01", "2026-12-02"]) {
    await load({ badges: { other: record({ lastModifiedDisplay: date }) } });
  }
  expect(unknown).toHaveBeenCalledTimes(2);
});

test("all that is in a chat which somebody has just begun is news", async () => {
  const news = vi.fn();
  appEvents.on("badges:groups", news);
  await load(said());
  const answer = { badges: { chat: record({ groupSeen: false, messageNew: items(1) }) } };
  await load(answer);
  groups.push(reactive({ group: { id: "chat", rapid: true } }) as GroupWrapper);
  await load(answer);
  await load(answer);
  const grown = expect.arrayContaining(["messageSum", "newGroup"]);
  expect(news.mock.calls).toEqual([[{ id: "chat", grown }]]);
});

test("the first post of a channel that was just made is news", async () => {
  const news = vi.fn();
  appEvents.on("badges:channels", news);
  const channels: Record<string, BadgeOwner<"channel">> = { old: {} };
  badgeOwners.channel = { find: (id) => channels[id], all: () => Object.entries(channels) };
  await load({ channelBadges: { old: record({ articleNew: items(2) }) } });
  // It may be known before anything is said of its badges.
  channels.hall = {};
  const answer = { channelBadges: { hall: record({ articleNew: items(1) }) } };
  await load(answer);
  await load(answer);
  const grown = expect.arrayContaining(["articleSum"]);
  expect(news.mock.calls).toEqual([[{ id: "hall", grown }]]);
});

test("whoever goes on to another page sees what is new, though not at every step", async () => {
  const badges = inject(BadgeCacheService);
  const ask = vi.spyOn(badges["load"], "run").mockResolvedValue(undefined);
  await appRouter.push({ path: "/", query: { page: "soon" } });
  badges["askedAt"] -= 11_000;
  expect(ask).not.toHaveBeenCalled();
  await appRouter.push({ path: "/", query: { page: "later" } });
  await vi.waitFor(() => expect(ask).toHaveBeenCalledOnce(), 3000);
});

test("a message of the live line counts at once, and only once when the back end tells of it", async () => {
  await load(said());
  const grown: string[][] = [];
  appEvents.on("badges:groups", (news) => grown.push(news.grown));
  inject(BadgeCacheService).reload();
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  const creationDate = Date.parse("2026-12-01");
  const message = { id: "m1", userId: "u1", messageType: "TEXT", creationDate } as Message;
  inject(BadgeCacheService).countMessage("team", message);
  expect(team.badges?.sum).toBe(1);
  await load(said());
  await load(said({ messageNew: items(1) }));
  expect([team.badges?.sum, ...grown]).toEqual([1, ["messageSum", "sum"], []]);
});

test("a mark to come back shows at once, and goes where it could not be saved", async () => {
  await load(said());
  failures.add("unread");
  const marking = inject(BadgeResetService).markGroupAsUnread(team);
  expect(team.badges?.sum).toBe(1);
  await expect(marking).rejects.toThrow();
  await load(said());
  expect(team.badges?.sum).toBe(0);
});

test("what is read while an answer is on its way drops at once, and does not come back with it", async () => {
  await load(said({ messageNew: items(2) }));
  inject(BadgeCacheService).reload();
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  const reset = inject(BadgeResetService).resetBadgeMessages(team);
  expect([team.badges?.sum, calls]).toEqual([0, []]);
  await load(said({ messageNew: items(3) }));
  await reset;
  expect([team.badges?.sum, calls]).toEqual([0, ["reset team MESSAGE_NEW"]]);

  await load(said({ messageNew: items(1, 4) }));
  expect(team.badges?.sum).toBe(1);
});

test("the back end hears of what was read also when the load has failed, but not without need", async () => {
  await load(said({ messageNew: items(2) }));
  inject(BadgeCacheService).reload();
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  const reset = inject(BadgeResetService).resetBadgeMessages(team);
  answers.shift()!.fail();
  await reset;
  expect(calls).toEqual(["reset team MESSAGE_NEW"]);

  await inject(BadgeResetService).resetBadgeMessages(team);
  expect(calls).toHaveLength(1);
  await inject(BadgeResetService).resetBadgeMessages(team, true);
  expect(calls).toHaveLength(3);
});

test("what the back end did not hear of counts again with its next answer", async () => {
  await load(said({ messageNew: items(2) }));
  failures.add("reset");
  await inject(BadgeResetService).resetBadgeMessages(team);
  expect(team.badges?.sum).toBe(0);
  await load(said({ messageNew: items(2) }));
  expect(team.badges?.sum).toBe(2);
});

test("an answer that was on its way when everything was marked as read brings nothing back", async () => {
  await load(said({ messageNew: items(2) }));
  inject(BadgeCacheService).reload();
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  await inject(BadgeCacheService).resetAllBadges();
  expect(team.badges?.sum).toBe(0);
  await load(said({ messageNew: items(2) }));
  expect(team.badges?.sum).toBe(0);
});

test("one event that was read takes all its badges along, and an answer is asked for anew", async () => {
  await load(said({ eventNew: items(2), eventFinalized: items(1) }));
  await inject(BadgeResetService).resetBadgeGroupEventBadgeForOneEvent("team", "m1");
  expect([team.badges?.eventSum, calls]).toEqual([1, ["event team m1"]]);
  expect(answers).toHaveLength(1);
});

test("opening a group takes its mark away, and says that it has been seen", async () => {
  await load(said({ groupSeen: false, groupUnread: true }));
  inject(BadgeResetService);
  appEvents.emit("groups:change-group", { newActiveGroupWrapper: team });
  const read = { newGroup: false, groupUnread: false, sum: 0 };
  await vi.waitFor(() => expect(team.badges).toMatchObject(read));
  await load(said({ groupSeen: false, groupUnread: true }));
  await vi.waitFor(() => expect(calls).toEqual(["reset team MEMBER_NEW", "unread team false"]));
  expect(team.badges?.sum).toBe(0);
});

test("what the phone shows of messages goes when the chat is read, and nothing else does", async () => {
  const phone = installFakeBridge("android");
  inject(BadgeResetService);
  appEvents.emit("push-notification:new", { notId: "1", groupId: "team", messageId: "m1" });
  appEvents.emit("push-notification:new", { notId: "2", groupId: "team", eventId: "e1" });
  appEvents.emit("push-notification:new", { notId: "3", groupId: "other", messageId: "m2" });
  const reaction = { groupId: "team", messageId: "m3", memberId: "u2" };
  appEvents.emit("push-notification:new", { notId: "4", ...reaction });
  void inject(BadgeResetService).resetBadgeMemberNew(team);
  void inject(BadgeResetService).resetBadgeMessages(team);
  await vi.waitFor(() => expect(phone.told).toEqual(["clear 1", "clear 4"]));
  delete window.deviceBridge;
});

test("whoever waits until the numbers are known asks for them, unless they have just come", async () => {
  const badges = inject(BadgeCacheService);
  for (let visit = 0; visit < 2; visit++) {
    const known = badges.untilKnown();
    await vi.waitFor(() => expect(answers).toHaveLength(1));
    answers.shift()!.answer(said());
    await known;
    await badges.untilKnown();
    expect(answers).toEqual([]);
    badges["askedAt"] -= 11_000;
  }
});
