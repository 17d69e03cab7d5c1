/*
 * Checks where `inRows` begins a day and where it begins a group.
 */
import { expect, test } from "vitest";
import type { ChatMessage } from "@/common/messages/message";
import { inRows } from "./message-rows";

test("each day begins once, also with a message at the end that was never sent", () => {
  const times = ["2026-12-01T09:00", "2026-12-02T09:00", "2026-12-01T10:00"];
  const messages = times.map((time) => ({ creationDate: Date.parse(time) }) as ChatMessage);
  const days = inRows(messages).map(({ newDay }) => newDay);
  // The third message is older than the end of 2 December, so it begins no day.
  expect(days).toEqual(["2026-12-01", "2026-12-02", undefined]);
});

test("who has made an event is named, also right after that person's own words", () => {
  // All share one time, so neither a later day nor a pause can begin a group.
  const words = { userId: "u1", creationDate: 0, systemMessage: false, content: "" } as ChatMessage;
  const content = JSON.stringify({ type: "EVENT_NEW", value: { lastModifiedBy: "u1" } });
  const news = { ...words, systemMessage: true, content };
  const starts = inRows([words, words, news, news, words]).map(({ startsGroup }) => startsGroup);
  // Groups begin with the day, at the change from words to news, and at the change back.
  expect(starts).toEqual([true, false, true, false, true]);
});
