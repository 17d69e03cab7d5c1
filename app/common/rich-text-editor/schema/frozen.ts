/*
 * Keeps elements that can't be edited here as single nodes whose whole markup sits in one
 * attribute. One factory makes a block and an inline kind, and the place where an element is found
 * decides between them. Copying and showing both read that attribute and pass it through purify.
 */
import { Node } from "@tiptap/core";
import { shallow } from "@/base/utils/parse-html";
import { purify } from "@/ui/links/clean-html";

const TAGS =
  "audio,button,canvas,details,embed,form,iframe,input,map,math,meter,object,progress,select,svg,textarea,video";
const LINES = "p,h1,h2,h3,h4,h5,h6,span,a,strong,em,figcaption,summary";
/**
 * Checkboxes alone, as in a to-do list within a table, don't freeze the figure around them.
 */
const THINGS_IN_FIGURES = TAGS.replace("input", "input:not([type=checkbox])");

const MARK_OF_COPY = / data-pm-slice="[^"]*"/;

const isInLine = (element: HTMLElement) => Boolean(element.parentElement?.closest(LINES));

/** What the editor can't change, such as a film: it is shown, moved and deleted, and stays as it is. */
const frozen = (name: string, inLine: boolean) =>
  Node.create({
    name,
    inline: inLine,
    group: inLine ? "inline" : "block",
    atom: true,
    draggable: true,
    addAttributes: () => ({
      html: {
        default: "",
        // ProseMirror marks copied markup with this attribute; left in, it would become part of
        // the content.
        parseHTML: ({ outerHTML }) => outerHTML.replace(MARK_OF_COPY, ""),
        rendered: false,
      },
    }),
    parseHTML: () => [
      { tag: TAGS, getAttrs: (element) => (isInLine(element) === inLine ? null : false) },
      ...(inLine
        ? []
        : [
            {
              tag: "figure",
              priority: 45,
              // Priority 45 comes after the default 50, so a figure that directly holds an img or
              // table is first offered to the editable figure node.
              getAttrs: (element: HTMLElement) =>
                element.querySelector(THINGS_IN_FIGURES) ? null : (false as const),
            },
          ]),
    ],
    // Copied, it is what it was.
    renderHTML: ({ node }) =>
      purify(node.attrs.html as string).firstElementChild ?? [inLine ? "span" : "div"],
    addNodeView:
      () =>
      ({ node }) => {
        const dom = document.createElement(inLine ? "span" : "div");
        dom.className = "frozen";
        dom.append(...purify(shallow(node.attrs.html as string)).childNodes);
        return { dom };
      },
  });

export const frozenThings = [frozen("frozen", false), frozen("frozenInLine", true)];
