import { expect, test } from "vitest";
import { truncate } from "./truncate";

const PICTURE = '{###-galleryId-g1 channelId-c1 class="image_resized" style="width:50%;"-###}';

test.each([
  ["a text that fits", "<p>One two</p>", 7, 5, "<p>One two</p>"],
  ["words stay whole", "<p>One <b>two three</b> four</p>", 11, 5, "<p>One <b>two</b></p>"],
  ["an entity counts as one", "<p>A &amp; B &amp; C</p>", 6, 5, "<p>A &amp; B</p>"],
  [
    "lines",
    "<ul><li>a</li><li>b</li><li>c</li></ul><p>d</p>",
    99,
    2,
    "<ul><li>a</li><li>b</li></ul>",
  ],
  ["a picture is left out whole", `<p>One</p><p>${PICTURE}</p>`, 100, 5, "<p>One</p>"],
  ["a picture that fits", `<p>${PICTURE} two three</p>`, 205, 5, `<p>${PICTURE} two</p>`],
])("%s", (_, html, characters, lines, beginning) => {
  const cut = truncate(html, { characters, lines });
  expect(cut).toEqual({ html: beginning, isCut: html !== beginning });
});
