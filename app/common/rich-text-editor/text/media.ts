/*
 * Makes the markup that is stored for an address: embedMedia gives a figure with a player, or
 * undefined if no pattern fits, and plainLink a paragraph with a link for whatever address it
 * gets.
 */
import { escapeHtml } from "@/base/language/markup";

const FILL = "position: absolute; width: 100%; height: 100%; top: 0; left: 0;";

/** Players of films and music, by the addresses that people copy. */
const PLAYERS: [address: RegExp, player: string, height: string][] = [
  [/^(?:m\.)?youtube\.com\/watch\?v=([\w-]+)/, "https://www.youtube.com/embed/", "56.2493%"],
  [
    /^(?:m\.)?youtube\.com\/(?:v|shorts|embed)\/([\w-]+)/,
    "https://www.youtube.com/embed/",
    "56.2493%",
  ],
  [/^youtu\.be\/([\w-]+)/, "https://www.youtube.com/embed/", "56.2493%"],
  [/^vimeo\.com\/(?:[^/]+\/)*(\d+)/, "https://player.vimeo.com/video/", "56.2493%"],
  [/^dailymotion\.com\/video\/(\w+)/, "https://www.dailymotion.com/embed/video/", "56.25%"],
  [/^open\.spotify\.com\/((?:artist|album|track)\/\w+)/, "https://open.spotify.com/embed/", "126%"],
];

/** A film or piece of music with its player, if its host has one. */
export function embedMedia(address: string): string | undefined {
  const place = address.replace(/^(https?:)?\/\/(www\.)?/, "");
  for (const [pattern, player, height] of PLAYERS) {
    const id = pattern.exec(place)?.[1];
    if (!id) continue;
    const frame = `<iframe src="${player}${id}" style="${FILL}" frameborder="0" allow="autoplay; encrypted-media" allowfullscreen=""></iframe>`;
    // The later padding-bottom wins. Its percentage is of the width, so a box 640 wide with 56.25%
    // is 360 high, and the frame fills it.
    const box = `<div style="position: relative; padding-bottom: 100%; height: 0; padding-bottom: ${height};">${frame}</div>`;
    return `<figure class="media"><div data-media-url="${escapeHtml(address)}">${box}</div></figure>`;
  }
  return undefined;
}

export const plainLink = (address: string) =>
  `<p><a href="${escapeHtml(address)}">${escapeHtml(address)}</a></p>`;
