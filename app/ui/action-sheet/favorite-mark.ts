import { mdiStar, mdiStarOffOutline } from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import { inject } from "@/registry";
import type { SheetButton } from "./open-sheet";
import { VlActionSheetService } from "./vl-action-sheet.service";

/** Makes something a favourite, or one no more. */
export function favoriteMark(isFavorite: boolean | undefined, toggle: () => unknown): SheetButton {
  return {
    text: isFavorite ? t("common.label.remove_from_favorites") : t("common.label.mark_as_favorite"),
    icon: isFavorite ? mdiStarOffOutline : mdiStar,
    onTap: () => void toggle(),
  };
}

/** The menu of something with which people can do nothing else. */
export function showFavoriteMark(
  { title, isFavorite, toggle }: { title: string; isFavorite?: boolean; toggle: () => unknown },
  event: Event,
): void {
  const buttons = [favoriteMark(isFavorite, toggle)];
  void inject(VlActionSheetService).show({ title, buttons }, event);
}
