import type { Article } from "./article";

/** What visitors read first. The host page asks for it, and shows the post on top, before the app is there. */
export const PUBLIC_POSTS = "channel/article/public?fetchSize=100";

export const isHighlighted = ({ accentuateEnabled }: Article) => accentuateEnabled;
