const ONE = String.raw`(?:\p{RI}{2}|[0-9#*]\uFE0F?\u20E3|\p{ExtPict}\p{EMod}?\uFE0F?(?:\u200D\p{ExtPict}\p{EMod}?\uFE0F?)*)`;
const FEW = new RegExp(String.raw`^(?:${ONE}\s*){1,3}$`, "u");

/** One to three emoji and nothing else: they are shown larger. */
export const isEmojiOnly = (text: string): boolean => FEW.test(text.trim());
