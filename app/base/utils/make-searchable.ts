const LIGATURES: Record<string, string> = {
  ß: "ss",
  æ: "ae",
  œ: "oe",
  ø: "o",
  đ: "d",
  ł: "l",
  ı: "i",
};

/** A text as searches compare it: in lower case and without accents. */
export function makeSearchable(text = ""): string {
  return text
    .toLowerCase()
    .normalize("NFD")
    .replace(/\p{Mn}/gu, "")
    .replace(/[ßæœøđłı]/g, (letter) => LIGATURES[letter]!);
}
