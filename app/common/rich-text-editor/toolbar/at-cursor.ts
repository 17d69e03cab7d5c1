/*
 * Reads from the editor's state what is selected or surrounds the cursor, so that tools can show
 * and change it. A block comes with the position just before it, which is where a transaction
 * addresses it; text styles come from the mark `styledText`.
 */
import type { Node } from "@tiptap/pm/model";
import { NodeSelection } from "@tiptap/pm/state";
import type { RichText } from "../rich-text";
import { type StoredAttributes, styleOf } from "../text/stored-attributes";

export interface Found {
  node: Node;
  position: number;
}

export const storedOf = ({ node }: Found) => node.attrs.stored as StoredAttributes | null;

/** The selected block or, around the cursor, the innermost one of these kinds. */
export function blockAt({ editor }: RichText, ...kinds: string[]): Found | undefined {
  const { selection } = editor.state;
  const { $from } = selection;
  if (selection instanceof NodeSelection && kinds.includes(selection.node.type.name)) {
    return { node: selection.node, position: selection.from };
  }
  // Depth 0 is the document, which has no position before it, so the walk outwards ends at 1.
  for (let depth = $from.depth; depth > 0; depth--) {
    const node = $from.node(depth);
    if (kinds.includes(node.type.name)) return { node, position: $from.before(depth) };
  }
  return undefined;
}

/** What colours and fonts are at the cursor. */
export function textStyleAt({ editor }: RichText, property: string): string | undefined {
  const { stored } = editor.getAttributes("styledText") as { stored?: StoredAttributes | null };
  return styleOf(stored ?? null, property);
}
