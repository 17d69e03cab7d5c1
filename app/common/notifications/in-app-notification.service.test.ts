/*
 * Sends badge and reaction events through the real notification service and checks what is told in
 * the app and what on the desktop. The fakes read variables of this module, so a test changes the
 * situation by assigning to them, emits an event and waits for windowsAgree() before it looks. A
 * second BroadcastChannel plays the part of another window.
 */
import dayjs from "dayjs";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { ActiveItems } from "@/base/router/active-items";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { ImageUrlService } from "@/common/images/image-url.service";
import type { UserPresence } from "@/common/users/user";
import { UserCacheService } from "@/common/users/user-cache.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { inject, provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { InAppNotificationService } from "./in-app-notification.service";
import { type Notice, NoticesService } from "./notices.service";

let isPaused: boolean;
let presence: UserPresence | undefined;
/** The app has not heard of it yet. */
let presenceElsewhere: UserPresence | undefined;
let desktop: string[];
let permission: NotificationPermission;

/**
 * Takes the place of the browser's Notification and keeps only the body, so the length of the list
 * is the number of desktop notifications.
 */
class FakeNotification {
  /**
   * A getter, because the cases change the permission after the class has been put in place.
   */
  static get permission() {
    return permission;
  }
  constructor(_title: string, { body }: { body: string }) {
    desktop.push(body);
  }
}

/**
 * What is told inside the app; what goes to the desktop is in the other list.
 */
const told = () => inject(NoticesService).shown.map(({ text }) => text);

beforeEach(() => {
  [isPaused, presence, desktop, permission] = [false, undefined, [], "granted"];
  presenceElsewhere = undefined;
  vi.stubGlobal("Notification", FakeNotification);
  provide(VlUpdateService, { isPaused: () => isPaused, isRecentlyResumed: () => false });
  provide(UserCacheService, {
    // Read anew at each access, so a presence that a test assigns, or that followOtherDevices()
    // brings, counts from then on.
    get currentUser() {
      return { user: { id: "u1", presence } } as UserWrapper;
    },
    // Fills in the presence only while none is known, as when the app learns of a pause that was
    // set on another device.
    followOtherDevices: async () => void (presence ??= presenceElsewhere),
  });
  provide(GroupCacheService, {
    // The member count makes the chat count as named, so its news is told at once instead of
    // waiting for its people.
    getGroupWrapper: (id) =>
      ({
        displayName: `<b>${id}</b>`,
        group: { id, rapid: id === "chat" },
        rapidGroupMemberCount: 2,
      }) as GroupWrapper,
  });
  provide(TenantConfigurationService, { getTitle: () => "Corvane" });
  provide(ImageUrlService, { tenantAppIconSmall: () => "" });
  provide(NavigationService, { navigateToGroup: vi.fn() });
  // The clock is faked before the service is created, so that runAllTimers() can skip the 5000 ms
  // after which it starts to listen.
  vi.useFakeTimers();
  inject(InAppNotificationService);
  vi.runAllTimers();
  // From here on only setTimeout is faked: windowsAgree() needs the real setImmediate, or it would
  // wait for ever.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Lets all windows read their letters, then the time pass in which they may answer. */
async function windowsAgree(): Promise<void> {
  // Letters between windows arrive in real turns of the event loop, which a faked clock doesn't
  // bring about. They have to be read before the time to answer runs out.
  for (let turn = 0; turn < 1000; turn++) await new Promise(setImmediate);
  // As long as ANSWER_TIME in FrontWindow: after it, a window that got no answer tells the news
  // itself.
  await vi.advanceTimersByTimeAsync(300);
}

test("of several changes in a group the first is told, in its own words for chats", async () => {
  // The order of the service's table decides, not that of the list: messageSum wins over
  // memberSum. For the chat, newGroup is passed over and the reaction is told. Where nothing has
  // grown, nothing is told.
  appEvents.emit("badges:groups", { id: "team", grown: ["memberSum", "messageSum", "sum"] });
  appEvents.emit("badges:groups", { id: "chat", grown: ["messageReactionSum", "sum", "newGroup"] });
  appEvents.emit("badges:groups", { id: "other", grown: [] });
  await windowsAgree();
  expect(told()).toEqual([
    "in-app-notification.new_message_in_group",
    "in-app-notification.new_message_reaction_in_rapid_group",
  ]);
  // Opening the second notice goes to its group and takes it off the list, which leaves one.
  await inject(NoticesService).open(inject(NoticesService).shown[1]!);
  expect(inject(NavigationService).navigateToGroup).toHaveBeenCalledWith("chat");
  expect(told()).toHaveLength(1);
});

test("a reaction to the person's own message is told in the chat that is open", async () => {
  inject(ActiveItems).open({ groupId: "team" });
  // The chat isn't the group that is open, so only the reaction in the team gets through.
  for (const groupId of ["chat", "team"]) appEvents.emit("message:new-reaction", { groupId });
  await windowsAgree();
  expect(told()).toEqual(["in-app-notification.new_message_reaction_in_this_group"]);
});

/**
 * Negative hours give a pause that has already ended: pausedFor(-1) was over an hour ago.
 */
const pausedFor = (hours: number) => ({
  pause: { until: dayjs().add(hours, "hour").toISOString() },
});

// A case names only what differs from an app in front with permission and no pause. Counts left
// out are 0, so a case with neither toasts nor notifications expects silence.
test.each([
  { name: "the app in front", toasts: 1 },
  { name: "the app behind others", paused: true, notifications: 1 },
  {
    name: "the app behind others, which must not show anything there",
    paused: true,
    permission: "denied" as const,
    toasts: 1,
  },
  { name: "its chat in front", isOpen: true },
  { name: "its chat open behind other windows", isOpen: true, paused: true, notifications: 1 },
  { name: "the person off duty", presence: pausedFor(1) },
  { name: "a pause that has begun on the phone", presenceElsewhere: pausedFor(1) },
  { name: "the person off duty, and the app behind others", presence: pausedFor(1), paused: true },
  { name: "a pause that is over", presence: pausedFor(-1), toasts: 1 },
])(
  "a message is told by one sign at most: $name",
  async ({ toasts = 0, notifications = 0, ...now }) => {
    isPaused = now.paused ?? false;
    presence = now.presence;
    presenceElsewhere = now.presenceElsewhere;
    permission = now.permission ?? "granted";
    if (now.isOpen) inject(ActiveItems).open({ groupId: "team" });
    appEvents.emit("badges:groups", { id: "team", grown: ["messageSum", "sum"] });
    await windowsAgree();
    // Comparing both counts at once also catches a message that is told twice: behind other
    // windows it has to be [0, 1], not [1, 1].
    expect([told().length, desktop.length]).toEqual([toasts, notifications]);
  },
);

test("another window leaves its news to the one in front, which tells none of the chat that is open", async () => {
  const other = new BroadcastChannel("vl-notices");
  inject(ActiveItems).open({ groupId: "team" });
  // Both letters reach a window that is in front, and only the group that is not open may show up
  // there.
  for (const id of ["team", "chat"]) {
    const notice: Notice = { text: `New in ${id}`, opens: "navigateToGroup", id };
    other.postMessage({ id, notice });
  }
  await windowsAgree();
  expect(told()).toEqual(["New in chat"]);
  other.close();
});

test("of two windows behind others that hear the same at once, one tells it", async () => {
  // With no window in front, nobody takes the letter, and the comparison of ids has to settle who
  // tells it.
  isPaused = true;
  const other = new BroadcastChannel("vl-notices");
  for (const [id, number] of [
    ["", 0],
    ["~", 1],
  ] as const) {
    // Emptied for each id, so that the number counts this round alone.
    desktop = [];
    appEvents.emit("badges:groups", { id: "team", grown: ["messageSum"] });
    await new Promise<void>((resolve) => {
      // Sends the app's own letter back under the other id. The text has to stay the same, because
      // FrontWindow compares ids only between letters of equal text. For "~", which sorts after
      // letters, digits and hyphens, the app's own id is the lower one and it tells the news.
      other.onmessage = ({ data }) => {
        other.postMessage({ ...data, id });
        resolve();
      };
    });
    await windowsAgree();
    expect(desktop).toHaveLength(number);
  }
  other.close();
});
