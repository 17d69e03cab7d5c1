const LIGATURES: Record<string, string> = {
  ß: "ss",
  æ: "ae",
  œ: "oe",
  ø: "o",
  đ: "d",
  ł: "l",
  ı: "i",
};

/** What letters beyond English become. Working one out takes longer than looking it up. */
const plainLetters = new Map<string, string>();

/** A text as searches compare it: in lower case and without accents. */
export function makeSearchable(text = ""): string {
  const small = text.toLowerCase();
  // Most texts have none, which is told faster than replaced.
  if (!/[\u0080-\uffff]/.test(small)) return small;
  return small.replace(/[^\p{ASCII}]/gu, (letter) => {
    if (!plainLetters.has(letter)) plainLetters.set(letter, withoutAccent(letter));
    return plainLetters.get(letter)!;
  });
}

function withoutAccent(letter: string): string {
  const plain = letter.normalize("NFD").replace(/\p{Mn}/gu, "");
  return LIGATURES[plain] ?? plain;
}
