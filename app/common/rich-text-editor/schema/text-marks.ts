import { Mark } from "@tiptap/core";
import { Bold } from "@tiptap/extension-bold";
import { Code } from "@tiptap/extension-code";
import { Italic } from "@tiptap/extension-italic";
import { Link } from "@tiptap/extension-link";
import { Strike } from "@tiptap/extension-strike";
import { Subscript } from "@tiptap/extension-subscript";
import { Superscript } from "@tiptap/extension-superscript";
import { Underline } from "@tiptap/extension-underline";
import { keepStored, readAttributes, writeAttributes } from "../text/stored-attributes";

/** A mark that knows only its elements, and no styles: a bold span stays a span. */
function plainMark(mark: Mark, ...tags: string[]): Mark {
  return mark.extend({
    // Code would shut out all other marks.
    excludes: mark.name,
    addAttributes: () => ({
      stored: {
        ...keepStored.stored,
        // Read as a typed one, so that the two join.
        parseHTML: (element) => (element.attributes.length > 0 ? readAttributes(element) : null),
      },
    }),
    parseHTML: () => tags.map((tag) => ({ tag })),
    renderHTML: (props) => [tags[0]!, writeAttributes(props.mark), 0],
  });
}

/** Colours and fonts: one span with all declarations. */
const StyledText = Mark.create({
  name: "styledText",
  priority: 101,
  addAttributes: () => ({
    stored: {
      ...keepStored.stored,
      // Of spans in spans, the inner one gets the declarations of the outer one too.
      parseHTML(element) {
        const stored = readAttributes(element);
        const outer = element.parentElement?.closest("span")?.getAttribute("style");
        if (!outer) return stored;
        return { ...stored, style: `${outer.trimEnd().replace(/;?$/, ";")}${stored.style ?? ""}` };
      },
    },
  }),
  // Texts are read in documents of their own. In that of the page, browsers that join lines write their look
  // into spans.
  parseHTML: () => [
    { tag: "span", getAttrs: ({ ownerDocument }) => ownerDocument !== document && null },
  ],
  renderHTML: ({ mark }) => ["span", writeAttributes(mark), 0],
});

/** Elements of old texts for which there is no button. */
const KeptElement = Mark.create({
  name: "keptElement",
  excludes: "",
  addAttributes: () => ({
    tag: { default: "small", parseHTML: ({ localName }) => localName, rendered: false },
    ...keepStored,
  }),
  parseHTML: () => [
    {
      tag: "abbr,acronym,bdi,bdo,big,cite,data,del,dfn,font,ins,kbd,label,mark,q,samp,small,time,tt,var",
    },
  ],
  renderHTML: ({ mark }) => [mark.attrs.tag as string, writeAttributes(mark), 0],
});

/** A link to another place than the app opens beside it, and tells nobody where it was tapped. */
function linkTo(ownAddress: string): Mark {
  const leadsAway = (href: string) => !href.includes(ownAddress) && /^(https?:)?\/\//.test(href);
  return Link.extend({
    // The whole app finds links with the same package, which would have to begin anew.
    onDestroy: () => {},
    // What is typed behind a link is no part of it.
    inclusive: () => false,
    // Addresses are links wherever they are read. Kept or made here, a corrected one would lead to where it was
    // before.
    addPasteRules: () => [],
    parseHTML() {
      const getAttrs = (link: HTMLElement) =>
        link.getAttribute("href")?.replace("mailto:", "") === link.textContent && null;
      return [{ tag: "a", priority: 60, skip: true, getAttrs }, ...(this.parent?.() ?? [])];
    },
    addAttributes: () => ({ href: { default: null }, ...keepStored }),
    renderHTML({ mark }) {
      const attributes = writeAttributes(mark);
      delete attributes.target;
      delete attributes.rel;
      const href = (mark.attrs.href as string | null) ?? "";
      const away = leadsAway(href) ? { target: "_blank", rel: "noopener noreferrer" } : {};
      return ["a", { ...away, ...attributes, href }, 0];
    },
  }).configure({
    autolink: false,
    openOnClick: false,
    defaultProtocol: "https",
    HTMLAttributes: {},
  });
}

export const textMarks = (ownAddress: string): Mark[] => [
  linkTo(ownAddress),
  StyledText,
  KeptElement,
  plainMark(Bold, "strong", "b"),
  plainMark(Italic, "em", "i"),
  plainMark(Underline, "u"),
  plainMark(Strike, "s", "strike"),
  plainMark(Subscript, "sub"),
  plainMark(Superscript, "sup"),
  plainMark(Code, "code"),
];
