/**
 * Marks something as a favourite, or takes the mark away. It shows at once, and no longer where the back end
 * refuses it: `mark` tells the person. Meanwhile, another record may have taken the place of the first.
 */
export async function toggleFavorite(
  find: () => { favorite?: boolean },
  mark: (isFavorite: boolean) => Promise<unknown>,
): Promise<void> {
  const isFavorite = !find().favorite;
  find().favorite = isFavorite;
  await mark(isFavorite).catch(() => (find().favorite = !isFavorite));
}
