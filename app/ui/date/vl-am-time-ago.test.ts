/*
 * Mounts the label into a row that listens for clicks, with now held at 14:07 on 5 March 2024, and
 * reads its text before and after two taps. The first tap must turn to the other form and the
 * second must turn back, without either reaching the row.
 */
import dayjs from "dayjs";
import { expect, test, vi } from "vitest";
import { createApp, nextTick } from "vue";
import VlAmTimeAgo from "./vl-am-time-ago.vue";

test.each([
  { hours: 3, props: {}, shows: ["3 hours ago", "5th Mar '24 11:07 AM"] },
  { hours: 9, props: {}, shows: ["5th Mar '24 5:07 AM", "9 hours ago"] },
  { hours: 72, props: { dayThreshold: true }, shows: ["3 days ago", "2nd Mar 2024"] },
  { hours: 240, props: { dayThreshold: true }, shows: ["24th Feb 2024", "10 days ago"] },
  { hours: 9, props: { dateFormat: "L" }, shows: ["03/05/2024", "9 hours ago"] },
])("$hours hours ago with $props", async ({ hours, props, shows }) => {
  vi.useFakeTimers({ now: new Date(2024, 2, 5, 14, 7) });
  const row = document.createElement("div");
  const rowTapped = vi.fn();
  row.addEventListener("click", rowTapped);
  createApp(VlAmTimeAgo, { date: dayjs().subtract(hours, "hour"), ...props }).mount(row);

  const seen = [row.textContent];
  for (let taps = 0; taps < 2; taps++) {
    row.querySelector("time")?.click();
    await nextTick();
    seen.push(row.textContent);
  }
  // For 3 hours that is "3 hours ago", the date with its time, then "3 hours ago" again.
  expect(seen).toEqual([...shows, shows[0]]);
  expect(rowTapped).not.toHaveBeenCalled();
});
