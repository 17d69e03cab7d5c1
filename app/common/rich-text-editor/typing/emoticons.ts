import { Extension, InputRule, textInputRule } from "@tiptap/core";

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

/** Typed signs become emoji. The blank before them stays, and so does the format. */
export const Emoticons = Extension.create({
  name: "emoticons",
  addInputRules: () => [
    ...SIGNS.map(([find, replace]) => textInputRule({ find, replace })),
    new InputRule({
      find: TYPED_SIGN,
      handler({ state, range, match }) {
        const sign = match[1]!;
        const from = range.from + match[0].length - sign.length;
        const marks = state.doc.resolve(range.to).marks();
        state.tr.replaceWith(from, range.to, state.schema.text(EMOJI[sign]!, marks));
      },
    }),
  ],
});
