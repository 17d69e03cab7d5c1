/*
 * Builds a face as layers of SVG text, where what comes later in the string is painted over what
 * comes before. The looks settle skin, beard and kind of hair; a single Random, made from the
 * seed, settles the rest and is handed from helper to helper. The order of these calls therefore
 * counts: an added or moved draw changes what later draws give, and can change everybody's face.
 */
import { Random } from "../../random";
import { DARK_HAIR, GREY_HAIR, LIGHT_HAIR, shade, SKIN, WALL } from "./colors";
import { LONG_HAIR, SHORT_HAIR } from "./hair";
import { clothes, glasses, headscarf, turban } from "./wardrobe";

/** What is known of a face. */
export interface Looks {
  hair: "short" | "long" | "headscarf" | "turban";
  /** From 0, the lightest, to 7. */
  skin: number;
  beard: boolean;
}

/** Draws a friendly face, as SVG. What its looks leave open falls by the seed. */
export function drawPortrait(seed: string, looks: Looks): Buffer {
  // With this number no two people of the demo company look alike.
  const random = new Random(`3958 ${seed}`);
  // The index has to lie within 0 to 7, since shade fails on an undefined colour.
  const skin = SKIN[looks.skin]!;
  const throat = shade(skin, 0.86);
  const hairColor = pickHairColor(random, looks.skin);
  const head = drawHead(random, looks, skin, hairColor);
  // From 94, say, comes 0.94. The two translations below keep x 200 in place, so the head grows
  // narrower or wider around its middle while throat and clothes stay.
  const width = random.between(94, 105) / 100;

  return Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" width="640" viewBox="32 16 336 336">` +
      `<path fill="${random.pick(WALL)}" d="M0 0h400v400H0z"/>` +
      `<g fill="${shade(hairColor, 0.88)}">${head.behind}</g>` +
      `<path fill="${throat}" d="M168 250h64v56c0 22-64 22-64 0z"/>` +
      clothes(random, throat) +
      `<g transform="translate(200) scale(${width} 1) translate(-200)">${head.front}</g>` +
      `</svg>`,
  );
}

function drawHead(random: Random, { hair, beard }: Looks, skin: string, hairColor: string) {
  const face =
    `<g fill="${skin}"><ellipse cx="128" cy="190" rx="13" ry="19"/><ellipse cx="272" cy="190" rx="13" ry="19"/>` +
    `<path d="M128 172c0-56 30-84 72-84s72 28 72 84c0 62-32 112-72 112s-72-50-72-112z"/></g>` +
    features(random, skin, hairColor) +
    (beard ? drawBeard(random, hairColor) : "") +
    mouth(random, shade(skin, 0.45));
  // Decided before the hair is picked, yet put last in the string, so that the frames lie over
  // hair, scarf or turban.
  const eyewear = random.chance(0.28) ? glasses(random) : "";

  if (hair === "headscarf") return { behind: "", front: face + headscarf(random) + eyewear };
  if (hair === "turban") return { behind: "", front: face + turban(random) + eyewear };
  // A style may have nothing behind the head, hence the empty default, without which the word
  // undefined would land in the SVG.
  const { behind = "", over } = random.pick(hair === "long" ? LONG_HAIR : SHORT_HAIR);
  return { behind, front: `${face}<g fill="${hairColor}">${over}</g>${eyewear}` };
}

function pickHairColor(random: Random, skin: number): string {
  // Grey comes first, for about one in seven whatever the skin; otherwise only skin 0 and 1 get
  // the light palette.
  if (random.chance(0.14)) return random.pick(GREY_HAIR);
  return random.pick(skin < 2 ? LIGHT_HAIR : DARK_HAIR);
}

function features(random: Random, skin: string, hairColor: string): string {
  const eye = `<ellipse rx="7" ry="8.5" fill="#231c1a"/><circle cx="2.5" cy="-3" r="2.4" fill="#fff"/>`;
  const browHeight = random.between(167, 175);
  return (
    `<g fill="#e8604c" opacity=".2"><circle cx="152" cy="224" r="15"/><circle cx="248" cy="224" r="15"/></g>` +
    `<g transform="translate(170 193)">${eye}</g><g transform="translate(230 193)">${eye}</g>` +
    line(
      shade(hairColor, 0.75),
      random.between(5, 8),
      `M156 ${browHeight}q13-8 27-2M244 ${browHeight}q-13-8-27-2`,
    ) +
    line(shade(skin, 0.7), 5, "M200 202q-8 15 3 17")
  );
}

function mouth(random: Random, color: string): string {
  const depth = random.between(12, 22);
  if (random.chance(0.5)) return line(color, 6, `M178 240q22 ${depth} 44 0`);
  // With a depth of 12 the curve drops 16 to y 254 at x 200, and t mirrors it back up to x 177.
  return `<path fill="#fff" stroke="${color}" stroke-width="3" stroke-linejoin="round" d="M177 238h46q-3 ${depth + 4}-23 ${depth + 4}t-23-${depth + 4}z"/>`;
}

function drawBeard(random: Random, color: string): string {
  const shape = random.pick([
    // Full
    "M129 186c2 20 8 28 22 34 12-4 30-10 49-10s37 6 49 10c14-6 20-14 22-34 6 60-26 112-71 112s-77-52-71-112z",
    // Along the jaw
    "M129 186c4 34 14 52 34 58 8-18 20-24 37-24s29 6 37 24c20-6 30-24 34-58 4 60-26 106-71 106s-75-46-71-106z",
    // Moustache
    "M200 226c-10-8-30-4-36 14 12 4 26 2 36-4 10 6 24 8 36 4-6-18-26-22-36-14z",
  ]);
  return `<path fill="${color}" d="${shape}"/>`;
}

function line(color: string, width: number, path: string): string {
  return `<path fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" d="${path}"/>`;
}
