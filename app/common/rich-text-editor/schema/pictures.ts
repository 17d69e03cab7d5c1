import { Node } from "@tiptap/core";
import { keepStored, writeAttributes } from "../text/stored-attributes";
import { showPicture } from "./picture-view";

const picture = (name: string, isInLine: boolean) =>
  Node.create({
    name,
    inline: isInLine,
    group: isInLine ? "inline" : "",
    draggable: isInLine,
    addAttributes: () => keepStored,
    parseHTML: () => [isInLine ? { tag: "img", priority: 40 } : { tag: "img", context: "figure/" }],
    renderHTML: ({ node }) => ["img", writeAttributes(node)],
    addNodeView: () => showPicture,
  });

/** A picture or table that stands for itself, perhaps with words below it. */
const Figure = Node.create({
  name: "figure",
  group: "block",
  content: "(picture | table) caption?",
  marks: "link",
  isolating: true,
  draggable: true,
  addAttributes: () => keepStored,
  parseHTML: () => [
    {
      tag: "figure",
      getAttrs: (element) =>
        element.querySelector(":scope > img, :scope > a > img, :scope > table") ? null : false,
    },
  ],
  renderHTML: ({ node }) => ["figure", writeAttributes(node), 0],
});

const Caption = Node.create({
  name: "caption",
  content: "inline*",
  isolating: true,
  addAttributes: () => keepStored,
  parseHTML: () => [{ tag: "figcaption", context: "figure/" }],
  renderHTML: ({ node }) => ["figcaption", writeAttributes(node), 0],
});

export const pictures = [picture("picture", false), picture("image", true), Figure, Caption];
