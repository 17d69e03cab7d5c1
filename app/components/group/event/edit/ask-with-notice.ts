import { t } from "@/base/language/texts";
import type { Notice } from "@/common/group-events/group-event";
import { inject } from "@/registry";
import { type Popup, VlPopupService } from "@/ui/popup/vl-popup.service";

interface Question {
  title: string;
  body?: string;
  okText: string;
}

/**
 * Asks whether to go on, and whether the members are told of it, with a few words. Answers nothing when
 * the person would rather not.
 */
export async function askWithNotice({ title, body = "", okText }: Question) {
  const popup: Popup<Notice | false> = inject(VlPopupService).show<Notice | false>(title, body, [
    { text: t("common.button.cancel"), onTap: () => false },
    {
      text: okText,
      type: "main",
      onTap: () => ({
        notify: Boolean(popup.content.checkbox?.isTicked),
        message: popup.content.input?.value ?? "",
      }),
    },
  ]);
  popup.content.checkbox = {
    label: t("events.popup.body.notify_members_option"),
    isTicked: true,
  };
  popup.content.input = { type: "text", label: t("common.placeholder.message"), value: "" };
  return (await popup) || undefined;
}
