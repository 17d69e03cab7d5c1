/*
 * Taps through the menu for pausing notifications at fixed times of a Wednesday, and checks what
 * the back end is asked for and what the person is told. The texts are the app's English ones, so
 * buttons are found by what they say. The signed-in person stays in the cache between the taps of
 * a test, so a pause from one tap is there for the next.
 */
import dayjs from "dayjs";
import { beforeEach, expect, test, vi } from "vitest";
import { setTable, useTables } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject, provide } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import english from "../../../public/i18n/json/ui-en.json";
import { OwnPresenceService } from "./own-presence.service";
import type { User, UserPresence } from "./user";
import { UserCacheService } from "./user-cache.service";
import { UserDataService } from "./user-data.service";

const WORKDAY = { from: { hour: 10, minute: 0 }, until: { hour: 17, minute: 0 } };
/**
 * Work is on two days, 10:00 to 17:00, so a pause that ends after Wednesday's hours runs on to
 * Thursday.
 */
const schedule = { wednesday: WORKDAY, thursday: WORKDAY };

let said: string[];
const setPresencePause = vi.fn(async (until: string) => me({ schedule, pause: { until } }));

const me = (presence: UserPresence) => ({ id: "me", state: "CONFIRMED", presence }) as User;

beforeEach(() => {
  setTable("en", english);
  void useTables(["en"]);
  said = [];
  setPresencePause.mockClear();
  provide(UserDataService, { setPresencePause, removePresencePause: async () => ({}) });
  provide(UserService, { getUserId: () => "me", signedIn: () => true });
  provide(NotificationFactory, {
    successWithLongShowTime: (message) => void said.push(String(message)),
  });
});

/** Opens the menu at a time on a Wednesday, and taps a button in it. */
async function choose(time: string, text: string): Promise<UserPresence> {
  vi.useFakeTimers({ now: new Date(`2026-12-23T${time}:00`) });
  const users = inject(UserCacheService);
  // Taken into the cache at the first tap; doing it again would replace the pause of an earlier
  // one.
  const { user } = users.currentUser ?? users.take(me({ schedule }));
  const isOver = inject(OwnPresenceService).showNotificationSettingsActionSheet(new Event("click"));
  const { sheet } = inject(VlActionSheetService);
  sheet!.tap(sheet!.options.buttons.find((button) => button.text === text)!);
  // Awaited after the tap, since the menu is over once a button is chosen.
  await isOver;
  return users.currentUser?.user.presence ?? user.presence!;
}

test("a pause says when it really ends, and can be ended before", async () => {
  // The back end gets 09:30, but work starts at 10:00, so the message names 10:00.
  await choose("09:00", "30 minutes");
  expect(setPresencePause).toHaveBeenCalledWith(dayjs("2026-12-23T09:30").toISOString());
  // 16:00 plus four hours is 20:00, after work; the next working hours begin on Thursday at 10:00.
  await choose("16:00", "4 hours");
  // At 19:00 that pause still runs until 20:00, so the menu offers to end it.
  const presence = await choose("19:00", "Reactivate notifications");

  expect(said).toEqual([
    "Notifications paused until today at 10:00 AM",
    "Notifications paused until tomorrow at 10:00 AM",
    "Notifications activated",
  ]);
  expect(presence.pause).toBeUndefined();
  expect(inject(UserCacheService).currentUser?.smallProfile.isUserAbsent).toBe(false);
});

// The clock stands at 09:00: a time on the next day pauses, 08:59 is already past, and undefined
// makes the dialog answer null.
test.each([
  { chosen: "2026-12-24T15:00", isPaused: true },
  { chosen: "2026-12-23T08:59", isPaused: false },
  { chosen: undefined, isPaused: false },
])("a chosen time of $chosen", async ({ chosen, isPaused }) => {
  const range = chosen ? { startDate: dayjs(chosen), endDate: dayjs(chosen) } : null;
  const showChooseCustomTimeRange = vi.fn(async () => range);
  provide(VlModalService, { showChooseCustomTimeRange });
  await choose("09:00", "Custom…");
  expect(showChooseCustomTimeRange).toHaveBeenCalledWith(
    expect.objectContaining({ startDate: dayjs("2026-12-23T10:00") }),
  );
  expect(setPresencePause).toHaveBeenCalledTimes(isPaused ? 1 : 0);
});
