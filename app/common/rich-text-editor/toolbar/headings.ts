/*
 * Offers the styles of a paragraph in one menu, whose text names the style at the cursor. The list
 * is built once for each tool, and both finding the present style and applying another work on its
 * entries. A heading is a node of its own kind, while a notice is a paragraph with a class in its
 * stored attributes.
 */
import { t } from "@/base/language/texts";
import type { RichText } from "../rich-text";
import { type StoredAttributes, withClass } from "../text/stored-attributes";
import { menuTool, type Tool } from "./tool";

/** Which headings a text may have. The first level of all is its title. */
export type Headings = "all" | "from-second" | "one";

type Level = 2 | 3 | 4;
type Notice = "notice" | "notice-warning";

interface Style {
  text: string;
  level?: Level;
  notice?: Notice;
}

const LEVELS: Record<Headings, Level[]> = { all: [2, 3, 4], "from-second": [3, 4], one: [2] };

/**
 * The number shown is one less than the level: level 2 reads as heading 1. The plain paragraph
 * must stay first, as it is the fallback when neither a heading nor a notice is found.
 */
function stylesOf(headings: Headings): Style[] {
  const styles: Style[] = [
    { text: t("rich-text-editor.tool.paragraph") },
    ...LEVELS[headings].map((level) => ({
      text: t("rich-text-editor.tool.heading", { level: level - 1 }),
      level,
    })),
  ];
  if (headings === "one") return styles;
  return [
    ...styles,
    { text: t("rich-text-editor.label.notice"), notice: "notice" },
    { text: t("rich-text-editor.label.notice-warning"), notice: "notice-warning" },
  ];
}

/** What a paragraph is: plain, a heading, or a notice that stands out. */
export function headingSelector(headings: Headings): Tool {
  const styles = stylesOf(headings);
  const current = (text: RichText) => {
    const { editor } = text;
    const stored = editor.getAttributes("paragraph").stored as StoredAttributes | null;
    return (
      styles.find(({ level }) => level && editor.isActive("heading", { level })) ??
      styles.find(({ notice }) => notice && stored?.class?.split(" ").includes(notice)) ??
      styles[0]!
    );
  };
  return menuTool(
    { label: t("rich-text-editor.tool.style"), text: (text) => current(text).text },
    (text) => {
      const chosen = current(text);
      // Entries are compared by identity, which works because `current` returns one from this same
      // list.
      return styles.map((style) => ({
        text: style.text,
        isSelected: style === chosen,
        onTap: () => apply(text, style),
      }));
    },
  );
}

function apply(text: RichText, { level, notice }: Style): void {
  const { editor } = text;
  if (level) editor.chain().focus().setHeading({ level }).run();
  else {
    // A heading has to become a paragraph first, since the class is set on paragraphs. Both notice
    // classes go before one is added: `lead notice` becomes `lead notice-warning`, or just `lead`
    // for the plain style.
    editor.chain().focus().setParagraph().run();
    text.styleBlocks(["paragraph"], (stored) => withClass(stored, /^notice(-warning)?$/, notice));
  }
}
