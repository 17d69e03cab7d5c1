import { t } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

/**
 * Some links open only for somebody who is signed out, and anybody can send one: nobody leaves his company
 * by a tap. Answers whether he is signed out now. Who stays signed in at the identity provider needs no
 * password when he comes back.
 */
export async function signOutForLink({ keepsCompanyAccount = true } = {}): Promise<boolean> {
  const user = inject(UserService);
  if (!user.signedIn()) return true;
  const isSure = await inject(VlPopupService).confirm(
    t("navigation.popup.title.sign_out_for_link"),
    t("navigation.popup.body.sign_out_for_link"),
    t("common.button.sign_out"),
  );
  if (isSure) await user.signOut({ keepsCompanyAccount });
  return Boolean(isSure);
}
