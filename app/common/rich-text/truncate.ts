/** What may stand in the text: the sign of a stored picture, which is one thing and never half of it. */
const PICTURE = /\{###-.*?-###\}/g;
const COST_OF_PICTURE = 200;
const HEADING = "h1, h2, h3, h4, h5, h6";
const LINES = `p, li, tr, br, pre, ${HEADING}`;

export interface Budget {
  characters: number;
  lines: number;
}

/**
 * The beginning of a rich text, as long as the budget lasts. It ends between two words, and neither tags
 * nor pictures are cut.
 */
export function truncate(html: string, budget: Budget): { html: string; isCut: boolean } {
  const { body } = new DOMParser().parseFromString(html, "text/html");
  const walker = document.createTreeWalker(body, NodeFilter.SHOW_ELEMENT | NodeFilter.SHOW_TEXT);
  let { characters, lines } = budget;
  while (walker.nextNode()) {
    const node = walker.currentNode as Text | Element;
    let end = -1;
    if (node instanceof Text) {
      end = endOf(node.data, characters);
      characters -= costOf(node.data);
    } else {
      if (node.matches(LINES)) lines--;
      if (node.matches("img")) characters -= COST_OF_PICTURE;
      if (lines < 0 || characters < 0) end = 0;
    }
    if (end >= 0) {
      cutAt(body, node, end);
      return { html: body.innerHTML, isCut: true };
    }
  }
  return { html, isCut: false };
}

/** Where a text has to end, or -1 where all of it may stay. */
function endOf(text: string, characters: number): number {
  if (costOf(text) <= characters) return -1;
  let place = 0;
  for (const picture of text.matchAll(PICTURE)) {
    const words = picture.index - place;
    if (words > characters) break;
    characters -= words + COST_OF_PICTURE;
    if (characters < 0) return picture.index;
    place = picture.index + picture[0].length;
  }
  const beginning = text.slice(0, place + characters);
  return Math.max(place, beginning.lastIndexOf(" "));
}

function costOf(text: string): number {
  const pictures = text.match(PICTURE)?.length ?? 0;
  return text.replace(PICTURE, "").length + pictures * COST_OF_PICTURE;
}

/** Takes away the end of a node, and all that comes after it. */
function cutAt(body: HTMLElement, node: Text | Element, end: number): void {
  for (let place: Node = node; place !== body; place = place.parentNode!) {
    while (place.nextSibling) place.nextSibling.remove();
  }
  if (node instanceof Text) node.data = node.data.slice(0, end);
  else node.remove();
  // What has lost all of its text would be an empty line, and a heading one that promises too much.
  let last = body.lastElementChild;
  while (last && (last.matches(HEADING) || (!last.textContent && !last.querySelector("img")))) {
    last.remove();
    last = body.lastElementChild;
  }
}
