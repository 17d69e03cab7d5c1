/*
 * Puts system messages of a new event through both renderings, as mark-up and as plain words, so
 * that escaping, the link and the fallback text are checked on the same input.
 */
import { expect, test } from "vitest";
import { setTable, useTables } from "@/base/language/texts";
import type { Message } from "./message";
import { describeSystemMessage, systemMessageInWords } from "./system-message";

/**
 * Both arguments go in as they are, so a case has to pass them already escaped.
 */
const LINK = (id: string, name: string) =>
  `created <a href="#" data-action="showEvent" data-ids="${id}">‘${name}’</a>`;

// In a replacement string $& would stand for the matched text, so a note that holds it must come
// out unchanged.
test.each([
  {
    what: "the names of events and notes are text",
    value: { id: "e1", name: "<b>x</b>", personalNote: "<i>$&</i>" },
    says: `${LINK("e1", "&lt;b&gt;x&lt;/b&gt;")}<blockquote>&lt;i&gt;$&amp;&lt;/i&gt;</blockquote>`,
    inWords: "created ‘<b>x</b>’: <i>$&</i>",
  },
  {
    what: "any id leads to its event",
    value: { id: 'a-1"', name: "x" },
    says: LINK("a-1&quot;", "x"),
    inWords: "created ‘x’",
  },
  {
    what: "without an id there is no link",
    value: { name: "x" },
    says: "created <b>‘x’</b>",
    inWords: "created ‘x’",
  },
  {
    what: "what lacks its name is not shown as it is",
    value: { id: "e1" },
    says: "broken",
    inWords: "broken",
  },
])("$what", async ({ value, says, inWords }) => {
  // EVENT_NEW leads to the text event_poll_new, whose |EVENT| gives way to the link or to the bold
  // name.
  setTable("en", {
    "messages.system_message.text.event_poll_new": "created |EVENT|",
    "common.text.quoted": "‘{{text}}’",
    "messages.system_message.text.cannot_be_parsed_error": "broken",
  });
  await useTables(["en"]);
  const content = JSON.stringify({ type: "EVENT_NEW", value });
  const message = { systemMessage: true, content } as Message;
  expect(describeSystemMessage(message).html).toBe(says);
  expect(systemMessageInWords(message)).toBe(inWords);
});
