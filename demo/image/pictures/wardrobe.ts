/*
 * Draws garments, head coverings and glasses as SVG fragments in the coordinates of the portrait.
 * The exported functions pick colour and cut from the Random they are given, so calls and picks
 * have to keep their order for a seed to give the same person. A darker shade of the cloth marks
 * seams and folds, so one pick of colour serves a whole piece.
 */
import type { Random } from "../../random";
import { CLOTH, FRAME, shade } from "./colors";

/** What people wear from the neck down. */
export function clothes(random: Random, skin: string): string {
  const color = random.pick(CLOTH);
  const dark = shade(color, 0.8);
  const seam = `fill="none" stroke="${dark}" stroke-width="7"`;
  // Painted over the garment, so the patch of skin or shirt looks like an opening in it.
  const neckline = random.pick([
    // Round neck
    `<path fill="${skin}" d="M160 305h80c-4 34-76 34-80 0z"/><path ${seam} d="M158 305c6 42 78 42 84 0"/>`,
    // Shirt
    `<path fill="${skin}" d="M166 304h68l-34 44z"/><path fill="#fff" d="M164 292l-14 18 28 42 22-22zM236 292l14 18-28 42-22-22z"/>`,
    // Jacket
    `<path fill="#fff" d="M160 304h80l-40 96z"/><path fill="${dark}" d="M160 302l-34 12 30 30-16 8 60 48 60-48-16-8 30-30-34-12-40 88z"/>`,
    // Roll neck
    `<path fill="${dark}" d="M160 280q40 20 80 0l6 36q-46 22-92 0z"/>`,
    // Pullover over a shirt
    `<path fill="#fff" d="M156 302h88l-44 62z"/><path fill="${skin}" d="M172 302h56l-28 30z"/><path ${seam} d="M154 304l46 62 46-62"/>`,
  ]);
  return `<path fill="${color}" d="M36 400c4-58 46-80 126-94h76c80 14 122 36 126 94z"/>${neckline}`;
}

export function headscarf(random: Random): string {
  // The scarf's outline holds a second one for the face; evenodd leaves that inner shape unfilled,
  // so the face painted before shows through.
  const color = random.pick(CLOTH);
  return (
    `<path fill="${color}" fill-rule="evenodd" d="M200 56c-66 0-98 50-96 118 0 56 8 92-14 138 40 34 180 34 220 0-22-46-14-82-14-138 2-68-30-118-96-118zm0 50c42 0 60 30 60 72 0 56-26 100-60 100s-60-44-60-100c0-42 18-72 60-72z"/>` +
    folds(color, "M270 230c-12 44-60 70-112 70M292 262c-20 40-60 56-104 60")
  );
}

export function turban(random: Random): string {
  const color = random.pick(CLOTH);
  return (
    `<path fill="${color}" d="M120 166c-20-70 20-126 80-126s100 56 80 126c-20-24-46-40-80-50-34 10-60 26-80 50z"/>` +
    folds(color, "M200 114c-30-10-60-4-82 18M200 114c-22-24-52-30-76-14M200 114c30-10 60-4 82 18")
  );
}

export function glasses(random: Random): string {
  // Both pairs of lenses end near x 191 and 209, so the one bridge below fits either.
  const lenses = random.pick([
    `<circle cx="168" cy="194" r="24"/><circle cx="232" cy="194" r="24"/>`,
    `<rect x="143" y="176" width="48" height="36" rx="12"/><rect x="209" y="176" width="48" height="36" rx="12"/>`,
  ]);
  return `<g fill="#fff" fill-opacity=".18" stroke="${random.pick(FRAME)}" stroke-width="5">${lenses}<path fill="none" d="M191 190q9-6 18 0"/></g>`;
}

function folds(color: string, path: string): string {
  return `<path fill="none" stroke="${shade(color, 0.8)}" stroke-width="5" stroke-linecap="round" d="${path}"/>`;
}
