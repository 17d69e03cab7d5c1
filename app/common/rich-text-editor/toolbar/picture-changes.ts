/*
 * Finds the picture at the cursor and changes its shape in the document: with or without a
 * caption, in a line or in a figure. A picture in a line carries all its attributes itself, while
 * in a figure class and style belong to the figure. Moving it therefore also moves these
 * attributes. Each change is one transaction that sets its own selection.
 */
import { Fragment } from "@tiptap/pm/model";
import { NodeSelection, TextSelection, type Transaction } from "@tiptap/pm/state";
import type { RichText } from "../rich-text";
import { type StoredAttributes, withClass } from "../text/stored-attributes";
import { blockAt, type Found, storedOf } from "./at-cursor";

/** The selected picture, or the one whose caption is being written: in a line, or in a figure of its own. */
export function pictureAt(text: RichText): Found | undefined {
  const found = blockAt(text, "image", "figure");
  // Tables stand in figures as well, and those are no pictures.
  const isTable = found?.node.firstChild?.type.name === "table";
  return isTable ? undefined : found;
}

/** Words below a picture. Taking them away deletes them. */
export function toggleCaption(text: RichText): void {
  const { state } = text.editor;
  const { node: figure, position } = pictureAt(text)!;
  // The place right behind the picture. With a figure at 10 and a picture of size 1 it is 12, and
  // the cursor in a new caption is at 13.
  const place = position + 1 + figure.firstChild!.nodeSize;
  const change = state.tr;
  if (figure.childCount > 1) {
    change.delete(place, place + figure.child(1).nodeSize);
    change.setSelection(NodeSelection.create(change.doc, position));
  } else {
    change.insert(place, state.schema.nodes.caption!.create());
    change.setSelection(TextSelection.create(change.doc, place + 1));
  }
  apply(text, change);
}

/** Takes a picture out of its figure, between words. Its caption becomes some of them. */
export function placeInLine(text: RichText, { node: figure, position }: Found): void {
  const { schema, tr } = text.editor.state;
  const picture = figure.firstChild!;
  // Only classes that belong to a figure go: `image image-style-side image_resized` leaves
  // `image_resized`.
  const { class: classes, style } = withClass(storedOf({ node: figure, position }), /^image($|-)/);
  const stored = {
    ...(classes && { class: classes }),
    ...(style && { style }),
    ...(picture.attrs.stored as StoredAttributes),
  };
  const image = schema.nodes.image!.create({ stored }, null, picture.marks);
  const caption = figure.maybeChild(1)?.content ?? Fragment.empty;
  // The blank keeps the picture and the first word of its caption apart.
  const words = caption.size > 0 ? [schema.text(" "), ...caption.content] : [];
  const paragraph = schema.nodes.paragraph!.create(null, [image, ...words]);
  tr.replaceWith(position, position + figure.nodeSize, paragraph);
  apply(text, tr.setSelection(NodeSelection.create(tr.doc, position + 1)));
}

/** Puts a picture from between words into a figure behind them. */
export function placeInFigure(text: RichText, { node: image, position }: Found): void {
  const { schema, tr, doc } = text.editor.state;
  const { class: classes, style, ...stored } = (image.attrs.stored ?? {}) as StoredAttributes;
  const figureStored = {
    class: ["image", classes].filter(Boolean).join(" "),
    ...(style && { style }),
  };
  const picture = schema.nodes.picture!.create({ stored }, null, image.marks);
  const figure = schema.nodes.figure!.create({ stored: figureStored }, picture);
  const $image = doc.resolve(position);
  // The index of the line within its own parent, needed to ask whether a figure may stand there
  // instead.
  const index = $image.index(-1);
  const isAlone = $image.parent.childCount === 1;
  const replacesLine = isAlone && $image.node(-1).canReplaceWith(index, index + 1, figure.type);
  // Where the figure will be in the end. Behind the line it moves back by one, as the picture
  // taken out before it had size 1: with a line that ends at 6, it stands at 5.
  const place = replacesLine ? $image.before() : $image.after() - 1;
  // A line that holds nothing else gives way to the figure where the parent allows it. Otherwise
  // the figure is inserted first, because that leaves the position of the picture before it valid
  // for the deletion.
  if (replacesLine) tr.replaceWith(place, $image.after(), figure);
  else tr.insert($image.after(), figure).delete(position, position + 1);
  apply(text, tr.setSelection(NodeSelection.create(tr.doc, place)));
}

function apply(text: RichText, change: Transaction): void {
  text.editor.view.dispatch(change.scrollIntoView());
  text.editor.view.focus();
}
