/*
 * Checks that `groupByDay` doesn't open a day again for an older message at the end.
 */
import { expect, test } from "vitest";
import type { ChatMessage } from "@/common/messages/message";
import { groupByDay } from "./group-by-day";

test("each day stands once, also with a message at the end that was never sent", () => {
  const times = ["2026-12-01T09:00", "2026-12-02T09:00", "2026-12-01T10:00"];
  const messages = times.map((time) => ({ creationDate: Date.parse(time) }) as ChatMessage);
  // The third message, of 1 December, joins 2 December: one row, then two.
  expect(groupByDay(messages).map(({ rows }) => rows.length)).toEqual([1, 2]);
});
