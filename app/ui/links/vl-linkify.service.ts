import { find } from "linkifyjs";
import { escapeHtml, Markup } from "@/base/language/markup";
import { openableAddress } from "./addresses";
import { isAppItself, isInternalAppLink, removeInternalAppLinkDomain } from "./app-links";
import { cleanHtml } from "./clean-html";

/** Links of rich texts that name something in the app, with the action of the screen that shows it. */
const ENTITY_LINKS: [pattern: RegExp, action: string][] = [
  [/^group-id=([a-z\d]*);message-id=([a-z\d]*)$/i, "showChatMessage"],
  [/^channel-id=([a-z\d]*);article-id=([a-z\d]*);comment-id=([a-z\d]*)$/i, "showArticle"],
  [/^form-id=([a-z\d]*)$/i, "showForm"],
  [/^user-id=([a-z\d]*)$/i, "openUserProfile"],
];

const MOST_KNOWN = 500;
const LONG = 2000;

/** An address has one of these between its signs; a line that ends becomes one of its own. */
const mayHoldLink = (text: string) =>
  /\S[.:@]\S/.test(text) || (text.includes("\n") && /\S/.test(text));

/** Makes what people wrote safe to show, with its addresses and line breaks as links and lines. */
export class VlLinkifyService {
  /** Lists show the same texts again and again, and to clean one takes its time. */
  private known = new Map<string, Markup>();

  /** Plain text shows as it was typed, also where it looks like tags. */
  doLinkifyStr(text = ""): Markup {
    const content = document.createElement("div");
    if (mayHoldLink(text)) content.innerHTML = toHtml(text);
    else content.textContent = text;
    return toMarkup(content);
  }

  /** The ending is the app's own: a link with an action, which in a text from people would mean nothing. */
  doLinkifyHtml(html = "", ending?: Markup): Markup {
    const known = ending ? undefined : this.known.get(html);
    if (known) return known;
    const content = cleanHtml(html);
    for (const text of textNodesOf(content)) {
      if (mayHoldLink(text.data) && !text.parentElement?.closest("a, pre")) {
        text.replaceWith(document.createRange().createContextualFragment(toHtml(text.data)));
      }
    }
    const markup = toMarkup(content);
    if (!ending) {
      if (this.known.size >= MOST_KNOWN) this.known.clear();
      if (html.length < LONG) this.known.set(html, markup);
      return markup;
    }
    lastLineOf(content).insertAdjacentHTML("beforeend", ` ${ending.html}`);
    return new Markup(content.innerHTML);
  }
}

function lastLineOf(content: Element): Element {
  const last = content.lastElementChild;
  return last?.matches("p, div, ul, ol, li, blockquote") ? lastLineOf(last) : content;
}

export function textNodesOf(content: Element): Text[] {
  const walker = document.createTreeWalker(content, NodeFilter.SHOW_TEXT);
  const texts: Text[] = [];
  while (walker.nextNode()) texts.push(walker.currentNode as Text);
  return texts;
}

function toHtml(text: string): string {
  let html = "";
  let done = 0;
  for (const { href, value, start, end } of find(text, { defaultProtocol: "https" })) {
    html += withInternalAddresses(text.slice(done, start)) + linkTo(href, value);
    done = end;
  }
  return html + withInternalAddresses(text.slice(done));
}

/**
 * Companies have names of their own in their networks, whose endings nobody else knows. A name before an "@"
 * is read from its first sign only: from each of them, a long word would take minutes.
 */
const INTERNAL_ADDRESS =
  /((?:www\.|(?<![\w.+-])[\w.+-]+@)[\w-]+(?:\.[\w-]+)+(?:\/[^\s<>"]*[\w/])?)/;

function withInternalAddresses(text: string): string {
  const parts = text.split(INTERNAL_ADDRESS).map((part, index) => {
    if (index % 2 === 0) return escapeHtml(part).replace(/\r?\n/g, "<br>");
    return linkTo(`${part.includes("@") ? "mailto:" : "https://"}${part}`, part);
  });
  return parts.join("");
}

function linkTo(address: string, text: string): string {
  return `<a href="${escapeHtml(address)}">${escapeHtml(text)}</a>`;
}

function toMarkup(content: Element): Markup {
  for (const link of content.querySelectorAll("a")) prepare(link);
  return new Markup(content.innerHTML);
}

/** Decides where a link opens: places in the app here, others outside, and the rest not at all. */
function prepare(link: HTMLAnchorElement): void {
  const address = link.getAttribute("href") ?? "";
  for (const [pattern, action] of ENTITY_LINKS) {
    const ids = pattern.exec(address)?.slice(1);
    if (!ids) continue;
    link.href = "#";
    link.dataset.action = action;
    link.dataset.ids = ids.join(" ");
    return;
  }
  const route = isAppItself(address) ? "#/" : removeInternalAppLinkDomain(address);
  if (openableAddress(route)) {
    link.target = "_blank";
    link.rel = "noopener noreferrer";
  } else if (isInternalAppLink(route)) {
    // Phones have the app at another address than the root of its host.
    link.setAttribute("href", route.replace(/^\//, ""));
  } else {
    link.removeAttribute("href");
  }
}
