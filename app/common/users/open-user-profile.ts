import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { untilClosed } from "@/ui/modal/until-closed";

/** For a tap on somebody in a list, and for links to people. */
export async function openUserProfile(userId: string): Promise<void> {
  const dialog = inject(VlModalService).showUserProfile({ userId, modalId: "modal-userprofile" });
  await untilClosed(dialog, "Error opening the user profile");
}
