/*
 * Holds the patterns for pictures to a time limit on long texts that begin like a match and never
 * become one, where a regular expression may try the same letters again and again.
 */
import { expect, test } from "vitest";
import { removeEmbeddedPlaceholderImages, replaceImageWithPlaceholder } from "./embedded-images";

test.each([
  '<img class="',
  "<img ",
  "a-",
  '<figure class="image">',
  "{###-galleryId-a channelId-a ",
  "{###-galleryId-a channelId-a| ",
])("a stored text of 400,000 letters like %j holds nobody up", (unit) => {
  // What stands before a bar comes once and what follows it is repeated; without a bar the whole
  // unit is both.
  const [start = "", repeated = start] = unit.split("|");
  const text = `<img ${start}${repeated.repeat(400_000 / repeated.length)}>`;
  const begin = process.cpuUsage();
  replaceImageWithPlaceholder(text, ["embedded-type-channel"]);
  removeEmbeddedPlaceholderImages(text);
  // In microseconds of this process, whatever else the machine does.
  expect(process.cpuUsage(begin).user).toBeLessThan(2000_000);
});
