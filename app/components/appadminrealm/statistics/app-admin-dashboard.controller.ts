/*
 * Adds the list of administrators to the inherited statistics: constructing it starts both
 * requests, which run independently.
 */
import { LatestQuestion } from "@/base/requests/latest-question";
import { AppInvitationService } from "@/common/registration/app-invitation.service";
import { UserSearchService } from "@/common/users/user-search.service";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { AppAdminStatisticsController } from "./app-admin-statistics.controller";

/** The figures of the last 30 days, and who else is in charge here. */
export class AppAdminDashboardController extends AppAdminStatisticsController {
  /**
   * Separate from the question for the figures, so that neither request replaces the other or
   * shows its failure.
   */
  readonly adminsQuestion = new LatestQuestion();
  adminUserIds?: string[];

  constructor() {
    super();
    void this.loadAdmins();
  }

  async loadAdmins(): Promise<void> {
    const search = inject(UserSearchService);
    const result = await this.adminsQuestion.ask(() => search.getAllAppAdmins());
    // Without a result, the former list stays.
    if (result) this.adminUserIds = result.userIds;
  }

  openUserAdministration(): void {
    void inject(NavigationService).navigateInAppAdminRealm("app-admin.main.user-administration");
  }

  async createUser(): Promise<void> {
    // An invitation changes the figures, so they are loaded again for the period on show; a
    // cancelled one changes nothing.
    if (await inject(AppInvitationService).inviteUser()) await this.load();
  }
}
