/** The address of the first image in a rich text. */
export function getFirstImageUrl(html: string): string | undefined {
  return parse(html).querySelector("img[src]")?.getAttribute("src") ?? undefined;
}

export function removeImageTags(html: string): string {
  const body = parse(html);
  for (const image of body.querySelectorAll("img")) image.remove();
  return body.innerHTML;
}

/** Reads a rich text without loading what is in it. */
function parse(html: string): HTMLElement {
  return new DOMParser().parseFromString(html, "text/html").body;
}
