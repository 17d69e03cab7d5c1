import { t, type TextKey } from "@/base/language/texts";
import { inject } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

/** Says that something is missing in a language that is not on the screen. */
export function sayIncomplete(language: string): Promise<unknown> {
  const name = t(`common.language.${language}` as TextKey);
  return inject(VlPopupService).alert(
    t("common.notification.title.form_not_valid_in_this_language", { language: name }),
    t("common.notification.body.form_not_valid_in_this_language"),
    t("common.button.ok_got_it"),
  );
}
