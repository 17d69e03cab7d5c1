import { expect, test } from "vitest";
import { lookupFileInfo } from "./file-info";

test.each([
  ["Who? A/B <b>x</b>.PDF", "Who? A/B <b>x</b>", "PDF", "application/pdf"],
  ["photo.jpeg", "photo", "JPEG", "image/jpeg"],
  ["Read me", "Read me", "DOC", "application/octet-stream"],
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
