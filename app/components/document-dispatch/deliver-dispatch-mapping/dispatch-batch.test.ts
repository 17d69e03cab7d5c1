/*
 * Tests how DispatchBatch compares files with the documents of a dispatch by name: which are sent
 * after each choice, which document gives way, and which ones are new.
 */
import { expect, test } from "vitest";
import { DispatchBatch } from "./dispatch-batch";

const file = (name: string, content = name) => new File([content], name);
const entry = (id: string, documentName: string) => ({ id, documentName });

/**
 * "a.pdf" is there twice, to show that the first one, e1, gives way.
 */
const PRESENT = [entry("e1", "a.pdf"), entry("e2", "a.pdf"), entry("e3", "é.pdf")];
/** The last name has its accent as a sign of its own, and "b" comes out of two folders. */
const FILES = ["a.pdf", "b.pdf", "b.pdf", "c.pdf", "e\u0301.pdf"].map((name, place) =>
  file(name, String(place)),
);

// SKIP leaves out a.pdf and é.pdf, which are there, and the second b.pdf. REPLACE sends one file
// for each name, the last one, so place 1 gives way to place 2.
test.each([
  { choice: "KEEP_BOTH", sent: [0, 1, 2, 3, 4] },
  { choice: "SKIP", sent: [1, 3] },
  { choice: "REPLACE", sent: [0, 2, 3, 4] },
  { choice: "CANCEL", sent: [] },
] as const)("$choice sends $sent", ({ choice, sent }) => {
  const batch = new DispatchBatch(FILES, PRESENT);
  expect(batch.hasSameNames).toBe(true);
  expect(batch.filesToSend(choice)).toEqual(sent.map((place) => FILES[place]));
});

test("names are asked about where one is there already, or comes twice", () => {
  const asks = (names: string[], present = PRESENT) =>
    new DispatchBatch(
      names.map((name) => file(name)),
      present,
    ).hasSameNames;
  expect([asks(["b.pdf"]), asks(["a.pdf"]), asks(["b.pdf", "b.pdf"], [])]).toEqual([
    false,
    true,
    true,
  ]);
});

test("a new document takes the place of the first one with its name", () => {
  const batch = new DispatchBatch(FILES, PRESENT);
  expect(FILES.map((one) => batch.formerOf(one))).toEqual([
    "e1",
    undefined,
    undefined,
    undefined,
    "e3",
  ]);
});

test("of the documents with the name of a file, only new ones can be that file", () => {
  const batch = new DispatchBatch(FILES, PRESENT);
  // e1 and e2 were known from the start, so only e4 can be the new a.pdf.
  const now = [...PRESENT, entry("e4", "a.pdf"), entry("e5", "c.pdf")];
  expect(FILES.map((one) => batch.newOnesLike(one, now).map(({ id }) => id))).toEqual([
    ["e4"],
    [],
    [],
    ["e5"],
    [],
  ]);
});
