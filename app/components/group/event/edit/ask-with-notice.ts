import { reactive, watch } from "vue";
import { t } from "@/base/language/texts";
import type { Notice } from "@/common/group-events/group-event";
import { inject } from "@/registry";
import type { PopupButton } from "@/ui/popup/open-popup";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

interface Question {
  title: string;
  body?: string;
  okText: string;
  /** "Cancel" would say the same where an event is called off. */
  noText?: string;
  /** It can't be taken back. */
  isFinal?: boolean;
}

/**
 * Asks whether to go on, and whether the members are told of it, with a few words. Answers nothing when
 * the person would rather not. What was written stays in the notice: a second attempt begins with it.
 */
export async function askWithNotice(
  question: Question,
  notice: Notice = { notify: true, message: "" },
) {
  const { title, body = "", okText, noText = t("common.button.cancel"), isFinal } = question;
  const buttons: PopupButton<Notice | false>[] = [
    { text: noText, onTap: () => false },
    {
      text: okText,
      type: isFinal ? "delete" : "main",
      onTap: () => Object.assign(notice, { notify: checkbox.isTicked, message: input.value }),
    },
  ];
  const popup = inject(VlPopupService).show(title, body, buttons, { isCaution: isFinal });
  const checkbox = reactive({
    label: t("events.popup.body.notify_members_option"),
    isTicked: notice.notify,
  });
  const input = reactive({
    type: "textarea" as const,
    label: t("common.placeholder.message"),
    value: notice.message,
  });
  popup.content.checkbox = checkbox;
  // Where nobody is told, there is nothing to say.
  const stop = watch(
    () => checkbox.isTicked,
    (isTicked) => (popup.content.input = isTicked ? input : undefined),
    { immediate: true },
  );
  const answer = await popup;
  stop();
  return answer || undefined;
}
