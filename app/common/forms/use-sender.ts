import { computed } from "vue";
import { t } from "@/base/language/texts";
import { usePerson } from "@/common/users/use-person";
import { fullNameOf } from "@/common/users/user-wrapper";

/** Who has sent a form, as lists show it. Without an id, nobody is to know. */
export function useSender(userId: () => string | undefined) {
  const sender = usePerson(userId);
  const senderName = computed(() => {
    if (!userId()) return t("common.label.anonymous");
    return sender.value ? fullNameOf(sender.value) : t("common.text.loading");
  });
  return { sender, senderName };
}
