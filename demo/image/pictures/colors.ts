/**
 * Holds the palettes for the drawn portraits, each split at single spaces, and darkens a #rrggbb
 * colour channel by channel.
 */
const colors = (list: string) => list.split(" ");

/** From light to dark. */
export const SKIN = colors("#fbdcc8 #f3c9ac #e8b38f #d89b72 #bd7d52 #9c613d #7f4c2e #653b24");
export const LIGHT_HAIR = colors("#e3b565 #c98f45 #a8603a #8b5a33 #5f3d28 #3b2a22");
export const DARK_HAIR = colors("#2b211e #1f1a1a #3a2a24");
export const GREY_HAIR = colors("#b9b6b2 #8f8d8c");
export const CLOTH = colors(
  "#2f6f62 #35507a #b5533c #7a4a6b #d9a441 #4b5560 #8fa9a0 #e9e4da #3d3a50 #a3384b",
);
export const WALL = colors("#cfe3dc #f3ddc9 #d5dff0 #f0d6d8 #e3dcef #dfe8cb #f4e6bd #cfe5ec");
export const FRAME = colors("#2b2b2f #7a4a2b #35507a #a3384b");

/** The same colour, with only a share of its light. */
export function shade(color: string, share: number): string {
  const parts = color.slice(1).match(/../g) ?? [];
  const darker = parts.map((part) => Math.round(parseInt(part, 16) * share));
  // Shading #fbdcc8 by 0.86 gives #d8bdac. The padding keeps two digits per channel: 12 becomes
  // 0c, where a lone c would spoil the colour.
  return `#${darker.map((part) => part.toString(16).padStart(2, "0")).join("")}`;
}
