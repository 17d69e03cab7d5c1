import { BaseUrl, isOwnBackEnd } from "@/base/requests/base-url";
import { getChannelDocumentUrl, getFormDocumentUrl } from "@/common/documents/document-urls";

/**
 * Pictures of the company stand in stored texts as plain text that names them, such as
 *
 *     {###-galleryId-g1 channelId-c1 class="image_resized" style="width:50%;"-###}
 *
 * so that no text depends on an address, and none carries somebody's rights. What the ids are depends on
 * whose text it is.
 */
export type EmbeddedType =
  | "embedded-type-channel"
  | "embedded-type-campaign-or-survey"
  | "embedded-type-form-template"
  | "embedded-type-document-dispatch";

type Ids = Record<string, string>;

interface Kind {
  /** In the order in which they are stored. */
  ids: string[];
  /** The address below the document service, with the ids in the same order as its groups name them. */
  address: RegExp;
  urlOf(ids: Ids): string;
}

const KINDS: Partial<Record<EmbeddedType, Kind>> = {
  "embedded-type-channel": {
    ids: ["galleryId", "channelId"],
    address: /^channel\/(?<channelId>[A-Za-z0-9]+)\/article\/gallery\/(?<galleryId>[A-Za-z0-9]+)$/,
    urlOf: ({ channelId, galleryId }) => getChannelDocumentUrl(channelId!, galleryId!),
  },
  "embedded-type-campaign-or-survey": {
    ids: ["galleryId", "templateId", "formId"],
    address:
      /^template\/(?<templateId>[A-Za-z0-9]+)\/form\/(?<formId>[A-Za-z0-9]+)\/gallery\/(?<galleryId>[A-Za-z0-9]+)$/,
    urlOf: ({ templateId, formId, galleryId }) =>
      getFormDocumentUrl({ templateId: templateId!, formId }, galleryId!),
  },
  "embedded-type-form-template": {
    ids: ["galleryId", "templateId"],
    address: /^template\/(?<templateId>[A-Za-z0-9]+)\/gallery\/(?<galleryId>[A-Za-z0-9]+)$/,
    urlOf: ({ templateId, galleryId }) =>
      getFormDocumentUrl({ templateId: templateId! }, galleryId!),
  },
};

/** Where a picture is kept that is shown: the page can't load those of the back end by itself. */
export const SHOWN_ADDRESS = "data-address";

const IMAGE = /<img\b(?:[^<>"']|"[^"]*"|'[^']*')*>/gi;
const ATTRIBUTE = /\s([\w-]+)="([^"]*)"/g;
const DOCUMENTS = new URL(BaseUrl.document, location.href).pathname;

/**
 * A text as it is stored. Pictures of the back end that belong to something else are taken out: their
 * addresses are of no use to other readers.
 */
export function replaceImageWithPlaceholder(html: string, types: readonly EmbeddedType[]) {
  const embeddedGalleryIds: string[] = [];
  const htmlWithPlaceholder = html.replace(IMAGE, (image) => {
    const { src = "", ...attributes } = attributesOf(image);
    const address = src.replaceAll("&amp;", "&");
    if (!isOwnBackEnd(address)) return image;
    for (const type of types) {
      const ids = idsOf(address, type);
      if (!ids) continue;
      embeddedGalleryIds.push(ids.galleryId!);
      return toPlaceholder(KINDS[type]!, ids, attributes);
    }
    return "";
  });
  return { htmlWithPlaceholder, embeddedGalleryIds };
}

/** A text with its pictures in place. Whoever shows it loads them as the app loads all pictures. */
export function replacePlaceholderWithImage(
  html: string,
  types: readonly EmbeddedType[],
  isForPublicArea = false,
): string {
  return types.reduce((text, type) => {
    const kind = KINDS[type];
    return kind
      ? text.replace(placeholderOf(kind), (...match) => {
          const { class: classes, style, ...ids } = match.at(-1) as Ids;
          const url = kind.urlOf(ids) + (isForPublicArea ? "/public" : "");
          return `<img${write("class", classes)}${write("style", style)} src="${url}">`;
        })
      : text;
  }, html);
}

/** A text without its pictures, for a short look at it. */
export function removeEmbeddedPlaceholderImages(
  html: string,
  isForPublicArea = false,
): { htmlWithoutImagePlaceholder: string; firstEmbeddedDocumentImageUrl?: string } {
  // Lists ask it of every post, and most texts have no pictures.
  if (!/\{###-|<figure/.test(html)) return { htmlWithoutImagePlaceholder: html };
  const types = ["embedded-type-channel"] as const;
  const placeholder = placeholderOf(KINDS["embedded-type-channel"]!);
  const first = placeholder.exec(html)?.[0];
  const image = first && replacePlaceholderWithImage(first, types, isForPublicArea);
  return {
    firstEmbeddedDocumentImageUrl: image && attributesOf(image).src,
    htmlWithoutImagePlaceholder: html
      .replace(/<figure class="image(?:(?!<figure ).)*?<\/figure>/gs, "")
      .replace(placeholder, ""),
  };
}

function idsOf(address: string, type: EmbeddedType): Ids | undefined {
  const { pathname } = new URL(address);
  if (!pathname.startsWith(DOCUMENTS)) return undefined;
  return KINDS[type]?.address.exec(pathname.slice(DOCUMENTS.length))?.groups;
}

function toPlaceholder({ ids: names }: Kind, ids: Ids, { class: classes, style }: Ids): string {
  const fields = names.map((name) => `${name}-${ids[name]}`).join(" ");
  // Others read it by these blanks, also where there is nothing between them.
  return `{###-${fields}${write("class", classes) || " "}${write("style", style) || " "}-###}`;
}

function placeholderOf({ ids }: Kind): RegExp {
  const fields = ids.map((name) => `${name}-(?<${name}>[A-Za-z0-9]+)`).join(" ");
  const styles = String.raw`(?:\s*class="(?<class>[^"]*)")?(?:\s*style="(?<style>[^"]*)")?\s*`;
  return new RegExp(`\\{###-${fields}${styles}-###\\}`, "g");
}

function attributesOf(element: string): Ids {
  return Object.fromEntries(
    [...element.matchAll(ATTRIBUTE)].map(([, name, value]) => [name, value]),
  );
}

const write = (name: string, value?: string) => (value ? ` ${name}="${value}"` : "");
