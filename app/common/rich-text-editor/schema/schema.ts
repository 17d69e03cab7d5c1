import { type AnyExtension, Node } from "@tiptap/core";
import { Text } from "@tiptap/extension-text";
import { Dropcursor, Gapcursor, Placeholder, UndoRedo } from "@tiptap/extensions";
import { frozenThings } from "./frozen";
import { lists } from "./lists";
import { pictures } from "./pictures";
import { tables } from "./tables";
import { textBlocks } from "./text-blocks";
import { textMarks } from "./text-marks";
import { Title } from "./title";

export interface SchemaOptions {
  /** The text begins with a line that is its title. */
  hasTitle?: boolean;
  /** Links to there stay in the app. */
  ownAddress: string;
  /** Both are asked for whenever they show: the language may change meanwhile. */
  placeholder?(): string;
  titlePlaceholder?(): string;
}

/** All that a text may hold. What has no name here is kept as it was read. */
export function schemaOf(options: SchemaOptions): AnyExtension[] {
  const { hasTitle, ownAddress } = options;
  const content = hasTitle ? "title block+" : "block+";
  return [
    Node.create({ name: "doc", topNode: true, content }),
    ...(hasTitle ? [Title] : []),
    Text,
    ...textBlocks,
    ...lists,
    ...pictures,
    ...tables,
    ...frozenThings,
    ...textMarks(ownAddress),
    UndoRedo,
    Dropcursor,
    Gapcursor,
    Placeholder.configure({
      showOnlyCurrent: false,
      placeholder: ({ node }) =>
        (node.type.name === "title" ? options.titlePlaceholder : options.placeholder)?.() ?? "",
    }),
  ];
}
