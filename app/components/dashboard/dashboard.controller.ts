/*
 * Puts the start page together from four parts: open work, newest posts, own dates and the recent
 * list. The constructor decides when the page may show, beforeEnter loads the posts and begins to
 * follow changes, and beforeLeave ends that following. The getters work out from the parts and the
 * tenant's properties what is visible, while refresh asks the caches for everything anew.
 */
import { watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { CalendarCacheService } from "@/common/calendars/calendar-cache.service";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import { DocumentCacheService } from "@/common/documents/document-cache.service";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { LinkCacheService } from "@/common/links/link-cache.service";
import { StartService } from "@/common/start/start.service";
import { AppRateService } from "@/common/store-rating/app-rate.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { Controller } from "@/controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { dashboardChoices } from "./dashboard-choices";
import { OwnDates } from "./events/own-dates";
import { NewestPosts } from "./posts/newest-posts";
import { RecentList } from "./recent/recent-list";
import { OpenWork } from "./waiting/open-work";

/** In milliseconds. Nobody waits any longer for what does not answer. */
const LONGEST_WAIT = 5000;

/** What people see first: what waits, what the company says, what comes, and who has written. */
export class DashboardController extends Controller {
  readonly work = new OpenWork();
  readonly posts = new NewestPosts();
  readonly dates = new OwnDates();
  readonly recent = new RecentList();
  /**
   * Holds the functions that end what beforeEnter began. Each enter replaces the list, so a leave
   * has to come in between, or the earlier endings would be lost and their listeners stay.
   */
  private following: (() => void)[] = [];
  /** After a first sign-in, all of it shows together: what comes later would push down what is being read. */
  isThere = false;
  /** With another one, all entries of the open work are closed. */
  refreshCount = 0;

  constructor() {
    super();
    inject(StartService).onAppStartLoggedIn();
    const offerRating = () => {
      // Read when the callback runs, not when it is registered, so the properties of that moment
      // count.
      const { appRateEnabled } = inject(TenantConfigurationService).getTenantProperties();
      if (appRateEnabled) void inject(AppRateService).promptForRating();
    };
    const show = () => (this.isThere = true);
    // Whichever comes first shows the page, this timer or the watch below. A second call changes
    // nothing, as show only ever sets true.
    const timer = setTimeout(show, LONGEST_WAIT);
    // The timer, the watch and the startup callback belong to the whole life of the controller,
    // unlike those in following, which end with every leave. With immediate, a page whose parts
    // are already known shows without waiting for a change.
    this.untilEnd(
      inject(VlUpdateService).afterStartup(offerRating),
      () => clearTimeout(timer),
      watch(
        () => this.work.isKnown && !this.posts.isComing && this.recent.state !== "loading",
        (isKnown) => isKnown && show(),
        { immediate: true },
      ),
    );
  }

  override beforeEnter(): void {
    void this.posts.load();
    this.following = [
      this.posts.follow(),
      this.recent.follow(),
      this.work.personalDocuments.follow(),
      appEvents.on("task:tag-clicked", ({ tag }) => {
        void inject(NavigationService).navigateToAllTasks(tag.id);
      }),
    ];
  }

  override beforeLeave(): void {
    // splice(0) empties the list while handing it over, so a second leave finds nothing to end
    // twice.
    for (const end of this.following.splice(0)) end();
  }

  get showsDates(): boolean {
    const { calendarEnabled } = inject(TenantConfigurationService).getTenantProperties();
    // The company's switch and the person's choice both have to allow the dates, and even then an
    // empty calendar hides them.
    return Boolean(calendarEnabled) && dashboardChoices().showsCalendar && !this.dates.isEmpty;
  }

  get isEmpty(): boolean {
    // Only "empty" counts. A list that is loading or has failed keeps the page from passing as
    // empty.
    const hasNobody = this.recent.state === "empty";
    return this.work.isEmptyButForForms && !this.posts.isShown && !this.showsDates && hasNobody;
  }

  /** The token knows people as "Berg, Ada". */
  get firstName(): string | undefined {
    const known = inject(UserCacheService).currentUser?.user.firstname;
    // "Berg, Ada" splits into "Berg" and "Ada", and the last part is taken. An alias without a
    // comma comes back whole.
    return known ?? inject(UserService).getUserAliasFromToken()?.split(", ").at(-1);
  }

  refresh(): void {
    this.refreshCount++;
    this.work.personalDocuments.load();
    appEvents.emit("close-all-popups");
    inject(GroupCacheService).reload();
    inject(EventCacheService).refreshEvents();
    // All six start at once and none waits for another. Posts that are already on their way are
    // not asked for twice, as load answers with the running promise.
    const loads = [
      inject(ChannelCacheService).loadChannelList(),
      inject(CalendarCacheService).refreshCalendars(),
      inject(LinkCacheService).refreshLinks(),
      inject(FormTemplatesService).refreshFormTemplates(),
      inject(DocumentCacheService).refreshAllDocuments(true),
      this.posts.load(),
    ];
    // What fails, the parts of the page say themselves.
    void Promise.allSettled(loads);
  }

  showAppearance(): void {
    void inject(VlModalService).showAppearanceSettings();
  }
}
