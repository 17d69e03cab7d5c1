/*
 * Reads posts from text files and turns their light markup into the fields and HTML of an article.
 * A file is cut into posts, a post into its head line, comments and one part per language, and
 * each part into heading, subtitle, teaser and content. The content lines are then grouped by the
 * mark they begin with and wrapped block by block.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { escapeHtml } from "../../app/base/language/markup";
import type { ArticleTexts } from "../../app/common/channels/article";

export interface FirstPost {
  author: string;
  hoursAgo: number;
  picture?: string;
  /** Such as "pinned" and "scheduled 5", which is in five days. */
  notes: string[];
  likes: number;
  languages: Record<string, ArticleTexts>;
  comments: { author: string; text: string }[];
}

/**
 * The posts of a channel. Each begins with "@" and who has written it, when, its picture, notes and likes.
 * "#" is its heading, "##" its subtitle, ">" its teaser and "~" a comment; "= de" begins another language.
 */
export function readPosts(name: string): FirstPost[] {
  const text = readFileSync(join(import.meta.dirname, "posts", `${name}.txt`), "utf8");
  // What stands before the first "@" is no post, so the first piece is dropped.
  return text.split(/^@ /m).slice(1).map(readPost);
}

function readPost(post: string): FirstPost {
  const [head = "", ...lines] = post.trimEnd().split("\n");
  const [author = "", time = "", picture, notes = "", likes = "0"] = head
    .split("|")
    .map((cell) => cell.trim());
  // "3 days" becomes 72 hours; with any other unit the number is taken as hours.
  const [count = "1", unit] = time.split(" ");
  // Comments are taken out first, wherever they stand, so they don't end up in the text of a
  // language.
  const [comments, texts] = split(lines, (line) => line.startsWith("~ "));
  const languages: FirstPost["languages"] = {};
  for (const part of texts.join("\n").split(/^= /m)) {
    // Without a name, the language is English.
    const [, language = "en", words = part] = /^(\w\w)\n(.*)$/s.exec(part) ?? [];
    // Skips a part without words, such as the empty one before a leading "= de".
    if (words.trim())
      languages[language] = {
        ...readTexts(words.split("\n")),
        languageScore: { isoCode639_1: language },
      };
  }
  return {
    author,
    hoursAgo: Number(count) * (unit === "days" ? 24 : 1),
    picture: picture || undefined,
    notes: notes.split(",").map((note) => note.trim()),
    likes: parseInt(likes),
    languages,
    comments: comments.map((line) => {
      // The name ends at the first colon and has to be a single word; a line of another shape
      // gives an empty name and text.
      const [, name = "", words = ""] = /^~ (\w+): (.*)$/.exec(line) ?? [];
      return { author: name, text: words };
    }),
  };
}

function readTexts(lines: string[]): ArticleTexts {
  // Finds the first line with the sign, removes it from the list and returns the rest of it. The
  // space in "# " keeps it from matching a "## " line.
  const taken = (sign: string) => {
    const line = lines.find((one) => one.startsWith(sign));
    if (line) lines.splice(lines.indexOf(line), 1);
    return line?.slice(sign.length);
  };
  // The order matters: the content takes whatever lines are left, so it has to come after the
  // three that remove theirs.
  return {
    heading: taken("# "),
    subHeading: taken("## "),
    teaserText: taken("> "),
    contentText: toHtml(lines),
  };
}

/**
 * The first pattern that fits decides the kind of a line. The last one fits every line, so it must
 * stay at the end, and a search in this list always finds something.
 */
const BLOCKS: [start: RegExp, wrap: (items: string[]) => string][] = [
  [/^### /, (items) => items.map((item) => `<h2>${item}</h2>`).join("")],
  [/^- /, (items) => `<ul>${items.map((item) => `<li>${item}</li>`).join("")}</ul>`],
  [/^\d+\. /, (items) => `<ol>${items.map((item) => `<li>${item}</li>`).join("")}</ol>`],
  [/^" /, (items) => `<blockquote><p>${items.join("<br>")}</p></blockquote>`],
  [
    /^\| /,
    (rows) =>
      `<figure class="table"><table><tbody>${rows.map(toRow).join("")}</tbody></table></figure>`,
  ],
  [/^/, (items) => items.map((item) => `<p>${item}</p>`).join("")],
];

function toHtml(lines: string[]): string {
  let html = "";
  // Blank lines go first, so they don't part a list: two lists with just a blank line between them
  // become one. The filter also makes a new array, which the loop may use up.
  for (let rest = lines.filter(Boolean); rest.length > 0;) {
    const [start, wrap] = BLOCKS.find(([sign]) => sign.test(rest[0]!))!;
    const kindOf = (line: string) => BLOCKS.find(([sign]) => sign.test(line))![0];
    // For "- a", "- b", "c" this is 2: two items form a list, and the next round makes a paragraph
    // of "c". When all remaining lines are alike it is -1, and all are taken.
    const end = rest.findIndex((line) => kindOf(line) !== start);
    const items = rest.splice(0, end < 0 ? rest.length : end);
    // The mark is removed and the text escaped before wrapping, so the tags added here are the
    // only markup.
    html += wrap(items.map((line) => escapeHtml(line.replace(start, ""))));
  }
  return html;
}

function toRow(row: string): string {
  // The opening bar is already gone. "a | b |" loses its closing bar, which would otherwise give
  // an empty third cell, and becomes "a" and "b".
  const cells = row.replace(/\|$/, "").split("|");
  return `<tr>${cells.map((cell) => `<td>${cell.trim()}</td>`).join("")}</tr>`;
}

function split<T>(items: T[], test: (item: T) => boolean): [T[], T[]] {
  return [items.filter(test), items.filter((item) => !test(item))];
}
