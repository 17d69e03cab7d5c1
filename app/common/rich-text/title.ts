import { escapeHtml } from "@/base/language/markup";

/** What an editor begins with whose first line is the title. The title itself is plain text. */
export const withTitle = (title = "", text = "") => `<h1>${escapeHtml(title)}</h1>${text}`;

/** As a title is stored: whoever reads it takes it for markup, as the text below it. */
export const toStoredTitle = (title: string) => title.replace(/[&<>]/g, escapeHtml);

/** Whether somebody has cleared a text. */
export const isCleared = (text: string) => text === "<p>&nbsp;</p>";
