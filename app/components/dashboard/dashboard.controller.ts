import { UserService } from "@/base/session/user.service";
import { CalendarCacheService } from "@/common/calendars/calendar-cache.service";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { StartService } from "@/common/start/start.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { Controller } from "@/controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { dashboardChoices } from "./dashboard-choices";
import { OwnDates } from "./events/own-dates";
import { NewestPosts } from "./posts/newest-posts";
import { RecentList } from "./recent/recent-list";
import { OpenWork } from "./waiting/open-work";

/** What people see first: what waits, what the company says, what comes, and who has written. */
export class DashboardController extends Controller {
  readonly work = new OpenWork();
  readonly posts = new NewestPosts();
  readonly dates = new OwnDates();
  readonly recent = new RecentList();
  private following: (() => void)[] = [];

  constructor() {
    super();
    inject(StartService).onAppStartLoggedIn();
  }

  override beforeEnter(): void {
    void this.posts.load();
    this.following = [this.posts.follow(), this.recent.follow()];
  }

  override beforeLeave(): void {
    for (const end of this.following.splice(0)) end();
  }

  get choices() {
    return dashboardChoices();
  }

  get showsDates(): boolean {
    return this.choices.showsCalendar && !this.dates.isEmpty;
  }

  get isEmpty(): boolean {
    return this.work.isEmpty && !this.posts.isShown && !this.showsDates && this.recent.isEmpty;
  }

  /** The token knows people as "Berg, Ada". */
  get firstName(): string | undefined {
    const known = inject(UserCacheService).currentUser?.user.firstname;
    return known ?? inject(UserService).getUserAliasFromToken()?.split(", ").at(-1);
  }

  refresh(): void {
    inject(GroupCacheService).reload();
    inject(ChannelCacheService)
      .loadChannelList()
      .catch(() => undefined);
    inject(CalendarCacheService)
      .refreshCalendars()
      .catch(() => undefined);
    void this.posts.load();
  }

  showAppearance(): void {
    void inject(VlModalService).showAppearanceSettings();
  }
}
