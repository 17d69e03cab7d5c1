import DOMPurify from "dompurify";
import { shallow } from "@/base/utils/parse-html";

/** Players of films and music. Whatever else wants to run in a frame of its own is left out. */
const PLAYERS =
  /^https:\/\/(www\.youtube(-nocookie)?\.com\/embed|player\.vimeo\.com\/video|www\.dailymotion\.com\/embed\/video|open\.spotify\.com\/embed)\//;

/** It reads its rules once: that takes as long as a short text. */
const purifier = DOMPurify();
purifier.setConfig({
  RETURN_DOM: true,
  USE_PROFILES: { html: true },
  ADD_TAGS: ["iframe"],
  ADD_ATTR: ["allow", "allowfullscreen", "frameborder"],
  FORBID_TAGS: ["style", "form", "textarea", "select", "option", "button"],
  FORBID_ATTR: ["id", "name", "data-action", "data-ids", "autoplay"],
});

/** Nothing but words and tags that say how they look: most texts. There is nothing to be cleaned. */
const HARMLESS =
  /^(?:[^<&]|&(?:nbsp|amp|lt|gt|quot);|<\/?(?:p|strong|em|u|s|ul|ol|li|h[1-6]|blockquote)>|<br>)*$/;

/** What people wrote, without all that runs, asks for something, or names an action of the app. */
export function purify(html: string): Element {
  // Its types know only rules that come with the text.
  const content = purifier.sanitize(html) as unknown as Element | null;
  if (!content) return document.createElement("div");
  for (const frame of content.querySelectorAll("iframe")) {
    if (PLAYERS.test(frame.src)) waitForPress(frame);
    else frame.remove();
  }
  // Only the ticks of to-do lists ask for nothing.
  for (const field of content.querySelectorAll("input")) {
    if (field.type !== "checkbox") field.remove();
  }
  return content;
}

/** Nobody is to be met with sound. */
function waitForPress(frame: HTMLIFrameElement): void {
  const address = new URL(frame.src);
  if (!address.searchParams.has("autoplay")) return;
  address.searchParams.delete("autoplay");
  frame.src = address.href;
}

/** The same as it is read: nobody ticks anything there. */
export function cleanHtml(written: string): Element {
  const html = shallow(written);
  if (HARMLESS.test(html)) {
    const content = document.createElement("div");
    content.innerHTML = html;
    return content;
  }
  const content = purify(html);
  for (const tick of content.querySelectorAll("input")) tick.disabled = true;
  // Who writes such a list sees its last number as the start, and browsers show the first as that.
  for (const list of content.querySelectorAll<HTMLOListElement>("ol[reversed][start]")) {
    list.start += list.children.length - 1;
  }
  // A list that was copied in an editor kept its mark, and with that the look of the page it was copied from.
  for (const copied of content.querySelectorAll("[data-pm-slice]")) {
    copied.removeAttribute("data-pm-slice");
  }
  for (const copied of content.querySelectorAll<HTMLElement>("[style*=text-stroke]")) {
    const { textAlign, marginLeft, listStyleType } = copied.style;
    copied.removeAttribute("style");
    // These the writer has chosen.
    Object.assign(copied.style, { textAlign, marginLeft, listStyleType });
  }
  for (const picture of content.querySelectorAll("img")) {
    // Whoever keeps the picture does not learn where it is read.
    picture.setAttribute("referrerpolicy", "no-referrer");
    // Without a name, its file would be read out.
    picture.alt ||= captionOf(picture);
  }
  for (const film of content.querySelectorAll("iframe")) {
    film.title ||= captionOf(film) || new URL(film.src).hostname.replace("www.", "");
  }
  return content;
}

const captionOf = (shown: Element) =>
  shown.closest("figure")?.querySelector("figcaption")?.textContent.trim() ?? "";
