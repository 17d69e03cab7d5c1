/*
 * Fake timers carry an effect through its whole time while the test counts what lies on the page
 * and which greeting stands there.
 */
import { expect, test, vi } from "vitest";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ParticlesService } from "./particles.service";

test("balloons rise for their time, or until somebody has had enough", async () => {
  vi.useFakeTimers();
  HTMLElement.prototype.animate = vi.fn();
  const notifications = inject(NotificationFactory);
  const effects = inject(ParticlesService);
  const balloons = () => document.querySelectorAll("#effect-animated-elements > div").length;

  void effects.showEffect("balloons", { en: "Happy birthday!" }, "🎂");
  expect([balloons(), notifications.toast?.message]).toEqual([30, "🎂 Happy birthday!"]);
  // Of the same kind as the balloons, so it only ends them and hides the greeting.
  await effects.showEffect("hearts");
  await vi.advanceTimersByTimeAsync(500);
  expect([balloons(), notifications.toast]).toEqual([0, undefined]);

  void effects.showEffect("hearts");
  expect(notifications.toast).toBeUndefined();
  // With the 600 below, this makes 8500: 8000 of rising and 500 of fading.
  await vi.advanceTimersByTimeAsync(7900);
  expect(balloons()).toBe(30);
  await vi.advanceTimersByTimeAsync(600);
  expect(balloons()).toBe(0);
  await effects.showEffect("lightning");
  expect(balloons()).toBe(0);
});
