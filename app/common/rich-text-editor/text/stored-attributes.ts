import type { Mark, Node } from "@tiptap/pm/model";

/** The attributes of an element as they stand in the stored text, in their order. */
export type StoredAttributes = Record<string, string>;

const UNSAFE_NAME = /^(on|srcdoc$|contenteditable$|data-pm-slice$)/i;
const ADDRESS_NAME = /^(href|src|action|formaction|xlink:href)$/i;
const SCRIPT_ADDRESS = /^[\s\0-\x1f]*(javascript|vbscript|data:text)/i;

/** What would run is left out. */
export function readAttributes(element: Element): StoredAttributes {
  const safe = [...element.attributes].filter(({ name, value }) => {
    const runs = ADDRESS_NAME.test(name) && SCRIPT_ADDRESS.test(value);
    return !UNSAFE_NAME.test(name) && !runs;
  });
  return Object.fromEntries(safe.map(({ name, value }) => [name, value]));
}

/**
 * Every node and mark keeps the attributes it was read with in one attribute of its own, `stored`. It is
 * null where there was no element: loose text in a list item or cell, or a paragraph typed just now.
 */
export const keepStored = {
  stored: {
    default: null as StoredAttributes | null,
    parseHTML: readAttributes as (element: HTMLElement) => StoredAttributes | null,
    rendered: false,
  },
};

/**
 * Pictures that were sent, by the address of their preview. That one may stand in copies, and in what is
 * undone.
 */
export const sentPictures = new Map<string | undefined, string>();

/** Values that the editor holds by itself; those given here are not written. */
const HELD: Record<string, unknown> = { colspan: 1, rowspan: 1, start: 1 };

export function writeAttributes({ attrs }: Pick<Node | Mark, "attrs">): StoredAttributes {
  const attributes: StoredAttributes = { ...(attrs.stored as StoredAttributes | null) };
  for (const [name, usual] of Object.entries(HELD)) {
    if (!(name in attrs) || String(attrs[name]) === attributes[name]) continue;
    if (attrs[name] === usual) delete attributes[name];
    else attributes[name] = String(attrs[name]);
  }
  const sentTo = sentPictures.get(attributes.src);
  if (sentTo) attributes.src = sentTo;
  return attributes;
}

/** One declaration of a style, with quoted and bracketed values whole. */
const DECLARATION = /(?:[^;"'(]|"[^"]*"|'[^']*'|\((?:[^()]|\([^()]*\))*\))+/g;

/** Changes one declaration of a style. The others stay as they were written. */
export function withStyle(
  stored: StoredAttributes | null,
  property: string,
  value: string | null,
): StoredAttributes {
  const declarations = stored?.style?.match(DECLARATION) ?? [];
  const rest = declarations
    .map((declaration) => declaration.trim())
    .filter((declaration) => declaration && declaration.split(":")[0]!.trim() !== property);
  if (value) rest.push(`${property}:${value}`);
  if (rest.length > 0) return { ...stored, style: `${rest.join(";")};` };
  const others = { ...stored };
  delete others.style;
  return others;
}

export function styleOf(stored: StoredAttributes | null, property: string): string | undefined {
  const declaration = new RegExp(`(?:^|;)\\s*${property}\\s*:\\s*([^;]+)`);
  return declaration.exec(stored?.style ?? "")?.[1]?.trim();
}

/** Takes some classes away and adds others. Class and style come first: stored pictures are read by that. */
export function withClass(
  stored: StoredAttributes | null,
  isTakenAway: RegExp,
  added = "",
): StoredAttributes {
  const { class: before = "", style, ...rest } = stored ?? {};
  const kept = before.split(/\s+/).filter((name) => name && !isTakenAway.test(name));
  const classes = [...kept, ...(added ? [added] : [])].join(" ");
  return { ...(classes && { class: classes }), ...(style && { style }), ...rest };
}
