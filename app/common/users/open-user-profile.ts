import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";

/** For a tap on somebody in a list, and for links to people. */
export async function openUserProfile(userId: string): Promise<void> {
  await inject(VlModalService).showUserProfile({ userId });
}
