/*
 * Follows a picture through a stored text in both directions: an img with an address becomes ids
 * in braces, and these become an img again. The same list of types goes both ways, since it
 * decides which addresses belong to the text and which ids are looked for. The last test takes the
 * short look, which drops the pictures but answers the address of the first.
 */
import { expect, test } from "vitest";
import { BaseUrl } from "@/base/requests/base-url";
import {
  type EmbeddedType,
  removeEmbeddedPlaceholderImages,
  replaceImageWithPlaceholder,
  replacePlaceholderWithImage,
} from "./embedded-images";

const ROOT = BaseUrl.document;
const ARTICLE = `${ROOT}channel/c1/article/gallery/g1`;

test.each<[string, string, EmbeddedType[], string]>([
  [
    "with its size",
    `<img class="image_resized" style="width:50%;" src="${ARTICLE}">`,
    ["embedded-type-channel"],
    '{###-galleryId-g1 channelId-c1 class="image_resized" style="width:50%;"-###}',
  ],
  [
    "without class and style",
    `<img src="${ARTICLE}?X-AUTH-TOKEN=secret&amp;X-OS=web" width="4">`,
    ["embedded-type-channel"],
    "{###-galleryId-g1 channelId-c1  -###}",
  ],
  [
    "whose attributes stand in another order",
    `<img src="${ARTICLE}" alt="a > b" style="width:50%;">`,
    ["embedded-type-channel"],
    '{###-galleryId-g1 channelId-c1  style="width:50%;"-###}',
  ],
  [
    "of the template in the text of a survey",
    `<img src="${ROOT}template/t1/gallery/g2"> <img src="${ROOT}template/t1/form/f1/gallery/g3">`,
    ["embedded-type-campaign-or-survey", "embedded-type-form-template"],
    "{###-galleryId-g2 templateId-t1  -###} {###-galleryId-g3 templateId-t1 formId-f1  -###}",
  ],
  ["copied from an article into a chat", `a<img src="${ARTICLE}?X-AUTH-TOKEN=secret">b`, [], "ab"],
  [
    "of another host",
    `<img src="https://example.org/a.png"> text <img src="${ROOT}group/g1/gallery/d1">`,
    ["embedded-type-channel"],
    '<img src="https://example.org/a.png"> text ',
  ],
])("a picture %s is stored as its ids, or not at all", (_, html, types, stored) => {
  // Class and style each leave one blank where they are absent, so a picture with neither has two
  // blanks before the end, and one with only a style has two before that style. The query with its
  // token, the width and the alt text are not stored. With an empty list no address of the back
  // end belongs to the text, so `ab` remains.
  expect(replaceImageWithPlaceholder(html, types).htmlWithPlaceholder).toBe(stored);
});

test("a stored picture comes back as it was, also where others have left more blanks", () => {
  const types: EmbeddedType[] = ["embedded-type-channel"];
  const stored =
    '<p>{###-galleryId-g1 channelId-c1 class="image_resized" style="width:50%;"-###}</p>';
  const shown = replacePlaceholderWithImage(stored, types);
  expect(shown).toBe(`<p><img class="image_resized" style="width:50%;" src="${ARTICLE}"></p>`);
  expect(replaceImageWithPlaceholder(shown, types)).toEqual({
    htmlWithPlaceholder: stored,
    embeddedGalleryIds: ["g1"],
  });
  // Four blanks stand before the class and four before the end, and both runs are passed over. The
  // third argument adds `/public` to the address.
  const loose = '{###-galleryId-g1 channelId-c1    class="x"    -###}';
  expect(replacePlaceholderWithImage(loose, types, true)).toBe(
    `<img class="x" src="${ARTICLE}/public">`,
  );
});

test("a short look at a text has its first picture apart", () => {
  // The figure goes with its caption, while the second picture leaves its paragraph standing.
  const text =
    '<figure class="image">{###-galleryId-g1 channelId-c1  -###}<figcaption>Hall</figcaption></figure>' +
    "<p>One {###-galleryId-g2 channelId-c1  -###}two</p>";
  expect(removeEmbeddedPlaceholderImages(text)).toEqual({
    firstEmbeddedDocumentImageUrl: ARTICLE,
    htmlWithoutImagePlaceholder: "<p>One two</p>",
  });
});
