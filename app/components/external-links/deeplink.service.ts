import { ActiveItems } from "@/base/router/active-items";
import { appRouter } from "@/base/router/app-router";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { RegistrationService } from "@/common/registration/registration.service";
import { deepLinks } from "@/device/deep-links";
import { inject } from "@/registry";
import { leaveDialogs } from "@/ui/modal/leave-dialogs";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { placeOfLink } from "./link-places";

/** What the links of invitations and notifications about groups name. */
type LinkTarget = Partial<
  Record<"code" | "groupId" | "eventId" | "userId" | "reloadEvent" | "invitationAccept", string>
>;

/** Follows the links that a phone hands to the app, and those into groups. */
export class DeeplinkService {
  init(): void {
    deepLinks.onOpen((link) => {
      const place = placeOfLink(link);
      // A link can start the app, and leads somewhere only when that is done.
      if (place) inject(VlUpdateService).afterStartup(() => void this.open(place));
    });
  }

  handleTarget({
    code,
    groupId,
    eventId,
    userId,
    reloadEvent,
    invitationAccept,
  }: LinkTarget): void {
    const navigation = inject(NavigationService);
    if (code && groupId && userId && invitationAccept) {
      void inject(RegistrationService).confirmCodeForRegisteredUser(code, groupId, userId);
    } else if (groupId && eventId && reloadEvent) {
      void navigation.navigateToGroupEventTabWithReload(groupId, eventId);
    } else if (groupId && eventId) {
      void navigation.navigateToGroupEventTab(groupId, eventId);
    } else if (groupId) {
      void navigation.navigateToGroup(groupId);
    }
  }

  private async open(place: string): Promise<void> {
    if (!(await leaveDialogs())) return;
    const { path, query } = appRouter.resolve(place);
    // Links to an event name no group.
    const groupId = path.startsWith("/group/") && query.groupId ? String(query.groupId) : undefined;
    inject(ActiveItems).open({ groupId });
    void appRouter.push(place);
  }
}
