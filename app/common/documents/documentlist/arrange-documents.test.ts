/*
 * Puts the same five files, oldest first, through each arrangement and compares their names.
 */
import { expect, test } from "vitest";
import type { DocumentMetadata } from "../document";
import { arrangeDocuments } from "./arrange-documents";

/**
 * The day falls as the index rises, so the first file is the newest and the last the oldest.
 */
const documents = ["plan 10.pdf", "mast.jpg", "plan 9.pdf", "sail.png", "film.mp4"].map(
  (filename, index) => ({ filename, uploadAt: `2026-12-0${9 - index}` }) as DocumentMetadata,
);

test.each([
  {
    wish: { withGrid: true },
    tiles: ["film.mp4", "mast.jpg", "sail.png"],
    lines: ["plan 9.pdf", "plan 10.pdf"],
  },
  {
    wish: { withGrid: true, isSorted: true },
    tiles: ["film.mp4", "sail.png", "mast.jpg"],
    lines: ["plan 9.pdf", "plan 10.pdf"],
  },
  {
    wish: {},
    tiles: [],
    lines: ["plan 10.pdf", "mast.jpg", "plan 9.pdf", "sail.png", "film.mp4"],
  },
])("files in a list of $wish", ({ wish, ...expected }) => {
  // Reversed, so that newest first must come from sorting. With isSorted the given order stays,
  // hence sail.png before mast.jpg.
  const { tiles, lines } = arrangeDocuments(documents.toReversed(), wish);
  const namesOf = (found: DocumentMetadata[]) => found.map(({ filename }) => filename);
  expect({ tiles: namesOf(tiles), lines: namesOf(lines) }).toEqual(expected);
});
