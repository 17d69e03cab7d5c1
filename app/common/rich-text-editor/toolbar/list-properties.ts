/*
 * Lets the reader of a dialog choose how the innermost list at the cursor is marked. The sign or
 * way of counting is a declaration in the stored style, the direction is the stored attribute
 * `reversed`, and the first number is an attribute of the node itself. All of them are written in
 * one transaction, so they are undone together.
 */
import { mdiFormatListNumberedRtl } from "@quasar/extras/mdi-v7";
import { t, type TextKey } from "@/base/language/texts";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import type { RichText } from "../rich-text";
import { styleOf, withStyle } from "../text/stored-attributes";
import { blockAt, storedOf } from "./at-cursor";
import type { Tool } from "./tool";

/**
 * These names are CSS values of `list-style-type` and also the ends of the text keys for their
 * labels.
 */
const SIGNS = ["disc", "circle", "square"];
const NUMBERS = [
  "decimal",
  "decimal-leading-zero",
  "lower-roman",
  "upper-roman",
  "lower-latin",
  "upper-latin",
];

const label = (name: string) => t(`rich-text-editor.list.${name}` as TextKey);

/** How the items of a list are marked: their signs, or how they are counted. */
export const listProperties = (): Tool => ({
  label: t("rich-text-editor.tool.list_properties"),
  icon: mdiFormatListNumberedRtl,
  opens: "dialog",
  isOff: (text) => !listAt(text),
  run: edit,
});

const listAt = (text: RichText) => blockAt(text, "bulletList", "orderedList");

async function edit(text: RichText): Promise<void> {
  // There is a list here because the tool is off without one.
  const list = listAt(text)!;
  const stored = storedOf(list);
  const isNumbered = list.node.type.name === "orderedList";
  const styles = isNumbered ? NUMBERS : SIGNS;
  const options = [
    { value: "", text: label("usual") },
    ...styles.map((style) => ({ value: style, text: label(style) })),
  ];
  const directions = ["", "reversed"].map((value) => ({ value, text: label(value || "upwards") }));
  // In HTML the mere presence of `reversed` counts, even with an empty value, so it is compared
  // with undefined.
  const values = await inject(VlModalService).showTextProperties({
    title: t("rich-text-editor.tool.list_properties"),
    properties: [
      { name: "style", label: label("style"), options },
      ...(isNumbered
        ? [
            { name: "start", label: label("start") },
            { name: "reversed", label: label("direction"), options: directions },
          ]
        : []),
    ],
    values: {
      style: styleOf(stored, "list-style-type") ?? "",
      start: String(list.node.attrs.start ?? 1),
      reversed: stored?.reversed === undefined ? "" : "reversed",
    },
  });
  if (!values) return;
  // The usual style is an empty value and removes the declaration. Others stay:
  // `color:red;list-style-type:disc` with square becomes `color:red;list-style-type:square;`.
  const changed = withStyle(stored, "list-style-type", values.style || null);
  // `withStyle` returns a new object, so this does not touch the attributes of the node in the
  // document.
  delete changed.reversed;
  const change = text.editor.state.tr.setNodeAttribute(list.position, "stored", {
    ...changed,
    ...(values.reversed && { reversed: "reversed" }),
  });
  // Setting an attribute moves nothing, so the position still holds for this second step.
  if (isNumbered) change.setNodeAttribute(list.position, "start", Number(values.start));
  text.editor.view.dispatch(change);
}
