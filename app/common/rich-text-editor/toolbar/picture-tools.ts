/*
 * Makes the tools for a selected picture: its place, width, caption, link and removal. Place and
 * width are kept as classes and a style in the stored attributes, on the figure or on a picture in
 * a line. The tools read these to show what is on and write them through `restyle`, whereas
 * changes of the structure are left to the picture changes.
 */
import {
  mdiArrowExpandHorizontal,
  mdiClosedCaptionOutline,
  mdiFormatFloatCenter,
  mdiFormatFloatLeft,
  mdiFormatFloatRight,
  mdiFormatWrapInline,
  mdiFormatWrapSquare,
  mdiSizeM,
  mdiSizeS,
  mdiTrashCanOutline,
} from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import type { RichText } from "../rich-text";
import { styleOf, withClass, withStyle } from "../text/stored-attributes";
import { type Found, storedOf } from "./at-cursor";
import { link } from "./inserts";
import { pictureAt, placeInLine, placeInFigure, toggleCaption } from "./picture-changes";
import { labelOf, menuTool, type Tool } from "./tool";

/**
 * All the classes that say a place, so that an old one goes when another is chosen.
 * `image_resized` does not match and stays.
 */
const PLACE =
  /^image-style-(side|align-left|align-right|align-center|block-align-left|block-align-right)$/;
/** Where a picture stands, with the class that says so. */
const PLACES = [
  { name: "picture_left", icon: mdiFormatFloatLeft, style: "image-style-align-left" },
  { name: "picture_right", icon: mdiFormatFloatRight, style: "image-style-align-right" },
  { name: "picture_block", icon: mdiFormatFloatCenter, style: undefined },
  { name: "picture_block_left", icon: mdiFormatFloatLeft, style: "image-style-block-align-left" },
  {
    name: "picture_block_right",
    icon: mdiFormatFloatRight,
    style: "image-style-block-align-right",
  },
];

/** Beside the text on the right, as older texts say it. */
const SIDE = "image-style-side";

const place = (): Tool =>
  menuTool({ label: labelOf("picture_place"), icon: mdiFormatWrapSquare }, (text) => {
    const picture = pictureAt(text)!;
    const isInLine = picture.node.type.name === "image";
    // Undefined if no class says a place, which in a figure matches the entry `picture_block`.
    const present = (storedOf(picture)?.class ?? "").split(" ").find((name) => PLACE.test(name));
    const inLine = {
      text: labelOf("picture_in_line"),
      icon: mdiFormatWrapInline,
      isSelected: isInLine,
      // A picture that is in a line already is left alone.
      onTap: () => isInLine || placeInLine(text, picture),
    };
    // The older class for the side is shown as right. Choosing a place then replaces it with the
    // class of that entry.
    return [
      inLine,
      ...PLACES.map(({ name, icon, style }) => ({
        text: labelOf(name),
        icon,
        isSelected: !isInLine && (present === SIDE ? "image-style-align-right" : present) === style,
        onTap() {
          // The figure has to exist before it gets its class. This step selects it, and `restyle`
          // then looks up picture and state anew, since `picture` still describes the one in the
          // line.
          if (isInLine) placeInFigure(text, picture);
          restyle(text, (stored) => withClass(stored, PLACE, style));
        },
      })),
    ];
  });

const restyle = (
  text: RichText,
  change: (stored: ReturnType<typeof storedOf>) => ReturnType<typeof storedOf>,
) => {
  // Looked up at the moment of the change, so that position and attributes belong to the present
  // document.
  const picture = pictureAt(text)!;
  const { tr } = text.editor.state;
  text.editor.view.dispatch(
    tr.setNodeAttribute(picture.position, "stored", change(storedOf(picture))),
  );
};

/**
 * Null stands for no width of its own, the same value that the tool for full width is given.
 */
const widthOf = (picture?: Found) => (picture && styleOf(storedOf(picture), "width")) ?? null;

const width = (name: string, icon: string, value: string | null): Tool => ({
  label: labelOf(name),
  icon,
  isOn: (text) => widthOf(pictureAt(text)) === value,
  // Style and class change together. For a figure with the class `image`, 50% gives the class
  // `image image_resized` and the style `width:50%;`, while null takes both the width and that
  // class away.
  run: (text) =>
    restyle(text, (stored) =>
      withClass(
        withStyle(stored, "width", value),
        /^image_resized$/,
        value ? "image_resized" : undefined,
      ),
    ),
});

export const pictureTools = (): Tool[] => [
  place(),
  width("width_quarter", mdiSizeS, "25%"),
  width("width_half", mdiSizeM, "50%"),
  width("width_full", mdiArrowExpandHorizontal, null),
  {
    label: labelOf("caption"),
    icon: mdiClosedCaptionOutline,
    // The caption is the second child of a figure. A picture in a line has no children, and there
    // the tool is off.
    isOn: (text) => (pictureAt(text)?.node.childCount ?? 0) > 1,
    isOff: (text) => pictureAt(text)?.node.type.name !== "figure",
    run: toggleCaption,
  },
  link(),
  {
    label: t("common.button.delete"),
    icon: mdiTrashCanOutline,
    run(text) {
      // The whole node goes, so a figure takes its caption with it.
      const { node, position } = pictureAt(text)!;
      text.editor.view.dispatch(text.editor.state.tr.delete(position, position + node.nodeSize));
    },
  },
];
