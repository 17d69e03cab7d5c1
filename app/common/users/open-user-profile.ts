import { NotificationFactory } from "@/common/notification/notification.factory";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";

/** For a tap on somebody in a list. */
export async function openUserProfile(userId: string): Promise<void> {
  try {
    await inject(VlModalService).showUserProfile({ userId, modalId: "modal-userprofile" });
  } catch {
    void inject(NotificationFactory).unexpectedError();
  }
}
