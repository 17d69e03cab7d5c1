const ATTRIBUTES = String.raw`(?:\s+[\w-]+=(?:"[^"]*"|'[^']*'))*\s*`;
const NAMES =
  "a|b|blockquote|br|code|del|div|em|font|h[1-6]|hr|i|img|ins|li|ol|p|pre|s|small|span|strike|strong|su[bp]|table|tbody|td|th|thead|tr|u|ul";
const NO_TAG = new RegExp(String.raw`<(?!/?(?:${NAMES})${ATTRIBUTES}/?>)`, "gi");

/**
 * Descriptions are typed as plain text, and some people write tags into it, or have pasted them. Any other
 * "<" is a sign like the rest: "a<b", "<gate 2>".
 */
export function typedMarkup(text: string): string {
  return text.replace(NO_TAG, "&lt;").replaceAll("\n", "<br>");
}
