/*
 * Mounts the row for one cached person at two times, to show that absence follows the clock and
 * not the moment the record came.
 */
import { expect, test, vi } from "vitest";
import { createApp } from "vue";
import { inject } from "@/registry";
import PersonRow from "./person-row.vue";
import type { User } from "./user";
import { UserCacheService } from "./user-cache.service";

test("somebody who was absent when the record came is there again the next morning", async () => {
  vi.useFakeTimers({ now: new Date("2026-12-22T20:00:00") });
  const day = { from: { hour: 8, minute: 0 }, until: { hour: 17, minute: 0 } };
  const presence = { schedule: { tuesday: day, wednesday: day } };
  inject(UserCacheService).take({ id: "u1", presence } as User);
  const show = async () => {
    const place = document.createElement("div");
    createApp(PersonRow, { userId: "u1" }).mount(place);
    await vi.advanceTimersByTimeAsync(0);
    return place.querySelector("[aria-label='aria-label.absent-user']");
  };
  expect(await show()).not.toBeNull();

  // Moves the clock from after Tuesday's hours into Wednesday's without firing timers, so no
  // periodic check has corrected the flag before the row is mounted again.
  vi.setSystemTime(new Date("2026-12-23T10:00:00"));
  expect(await show()).toBeNull();
});
