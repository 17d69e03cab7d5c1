/*
 * Checks how a file name is taken apart, how the type of a File is weighed against its name, and
 * how a new title gets the old extension.
 */
import { expect, test } from "vitest";
import { lookupFileInfo, lookupFileInfoBlob, nameUnder } from "./file-info";

// Without a dot the type falls back to DOC. "constructor" makes sure that an extension isn't
// looked up among what every object inherits.
test.each([
  ["Who? A/B <b>x</b>.PDF", "Who? A/B <b>x</b>", "PDF", "application/pdf"],
  ["photo.jpeg", "photo", "JPEG", "image/jpeg"],
  ["Read me", "Read me", "DOC", "application/octet-stream"],
  [".Profile", ".Profile", "PROFILE", "application/octet-stream"],
  ["constructor.constructor", "constructor", "CONSTRUCTOR", "application/octet-stream"],
])(
  "the name %s says what the file is",
  (filename, filenameWithoutExtension, fileType, mimeType) => {
    expect(lookupFileInfo(filename)).toMatchObject({
      filenameWithoutExtension,
      fileType,
      mimeType,
    });
  },
);

// An image type makes a picture of "link", but not of "figures.csv", whose extension is known. The
// "5" in "Harbour 12.5" is none.
test.each([
  { name: "link", type: "image/png", isImage: true, filename: "link" },
  { name: "Harbour 12.5", type: "image/jpeg", isImage: true, filename: "Harbour 12.5" },
  { name: "figures.csv", type: "image/png", isImage: false, filename: "figures.csv" },
  { name: "notes", type: "", isImage: false, filename: "notes" },
  { name: "", type: "image/webp", isImage: true, filename: "Image.webp" },
])('the file "$name" of the type "$type" is a picture: $isImage', ({ name, type, ...known }) => {
  expect(lookupFileInfoBlob(new File([], name, { type }))).toMatchObject(known);
});

// ".Profile" counts as a name without extension, so nothing is appended.
test.each([
  ["plan.pdf", "Tours", "Tours.pdf"],
  ["Read me", "Tours", "Tours"],
  [".Profile", ".Profile", ".Profile"],
])("%s is under the title %s called %s", (filename, title, name) => {
  expect(nameUnder(title, lookupFileInfo(filename))).toBe(name);
});
