import { Extension, InputRule, type InputRuleFinder, textInputRule } from "@tiptap/core";

const EMOJI: Record<string, string> = {
  ":)": "🙂",
  ":-)": "🙂",
  ";)": "😉",
  ";-)": "😉",
  ":D": "😃",
  ":-D": "😃",
  ":(": "😟",
  ":-(": "😟",
  ":o": "😮",
  ":-o": "😮",
  ":O": "😮",
  ":-O": "😮",
  ":P": "😛",
  ":-P": "😛",
  ":p": "😛",
  ":-p": "😛",
  "<3": "\u2764\uFE0F",
  ":+1:": "👍",
  ":tada:": "🎉",
};

/** What keyboards lack. */
const SIGNS: [typed: RegExp, sign: string][] = [
  [/\.\.\.$/, "…"],
  [/\(c\)$/i, "©"],
  [/\(r\)$/i, "®"],
  [/\(tm\)$/i, "™"],
  [/->$/, "→"],
  [/<-$/, "←"],
  [/<=$/, "≤"],
  [/>=$/, "≥"],
  [/!=$/, "≠"],
  [/(?:^|\s)(--)\s$/, "–"],
  [/(?:^|\s)(---)\s$/, "—"],
  // Only when it is over: a date may begin like that.
  ...Object.entries({ "1/2": "½", "1/3": "⅓", "2/3": "⅔", "1/4": "¼", "3/4": "¾" }).map(
    ([typed, sign]): [RegExp, string] => [new RegExp(`(?:^|[^/\\w])(${typed})[^/\\w]$`), sign],
  ),
];

const signs = Object.keys(EMOJI).map((sign) => sign.replace(/[()+]/g, "\\$&"));
/** After a blank or at the beginning: "Re:Order" is none. */
const TYPED_SIGN = new RegExp(`(?:^|\\s)(${signs.join("|")})$`);

/** The address of a page must stay as it is, also when it is over. */
const ADDRESS = /:\/\/\S+\s?$/;

/** Finds the sign without what stands before it: the editor passes by a match that begins with a line break. */
const signIn =
  (typed: RegExp): InputRuleFinder =>
  (text) => {
    const match = ADDRESS.test(text) ? null : typed.exec(text);
    if (!match) return null;
    const [all, sign = all] = match;
    const index = match.index + all.indexOf(sign);
    return { index, text: text.slice(index), replaceWith: sign };
  };

/** Typed signs become emoji, in the format that holds there. */
export const Emoticons = Extension.create({
  name: "emoticons",
  addInputRules: () => [
    ...SIGNS.map(([find, replace]) => textInputRule({ find: signIn(find), replace })),
    new InputRule({
      find: signIn(TYPED_SIGN),
      handler({ state, range, match: [sign] }) {
        const marks = state.doc.resolve(range.to).marks();
        state.tr.replaceWith(range.from, range.to, state.schema.text(EMOJI[sign]!, marks));
      },
    }),
  ],
});
