/*
 * Spends 28 February 2026 with a fake clock and checks which birthdays are greeted, how often, and
 * how far apart two greetings are.
 */
import { expect, test, vi } from "vitest";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { provide } from "@/registry";
import { ParticlesService } from "@/ui/celebrations/particles.service";
import { celebrateOwnDays } from "./celebrate-own-days";
import type { User } from "./user";

test("greets people on their day, and once, for one thing after the other", async () => {
  vi.useFakeTimers({ now: new Date("2026-02-28T09:00") });
  const showEffect = vi.fn(async () => {});
  provide(ParticlesService, { showEffect });
  const notification = { show: true, effect: "snow", text: { en: "Hello" } };
  provide(AppSystemService, {
    getUserProfileCustomFields: () =>
      ["4", "5"].map((customFieldId) => ({ customFieldId, type: "date", notification })) as never,
  });
  const meet = async (birthday?: string) => {
    celebrateOwnDays({ ...({} as User), custom4: birthday, custom5: birthday });
    // Passes the delay before the greeting. The particles service is then imported dynamically,
    // which the fake clock does not cover.
    await vi.advanceTimersByTimeAsync(3000);
    await vi.dynamicImportSettled();
  };

  await meet();
  await meet("1990-03-01");
  expect(showEffect).not.toHaveBeenCalled();
  // In 2026 this day becomes 28 February, while 1 March above stays 1 March and does not match.
  await meet("1992-02-29");
  await meet("1992-02-29");
  expect(showEffect).toHaveBeenCalledExactlyOnceWith("snow", { en: "Hello" }, undefined);
  // 3000 of the first greeting's 5000 ms went by in the repeated meeting, so field 5 follows now.
  await vi.advanceTimersByTimeAsync(5000);
  expect(showEffect).toHaveBeenCalledTimes(2);
});
