import { markRaw } from "vue";
import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { SharedLoad } from "@/base/records/shared-load";
import { UserService } from "@/base/session/user.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { untilDrawn } from "@/base/utils/until-drawn";
import { untilIdle } from "@/base/utils/until-idle";
import type { BadgeHistory } from "@/common/badges/badge";
import { BadgeCacheService } from "@/common/badges/badge-cache.service";
import { BadgeDataService } from "@/common/badges/badge-data.service";
import { BadgeTotalsService } from "@/common/badges/badge-totals.service";
import { ArticleCacheService } from "@/common/channels/article-cache.service";
import { NoticesService } from "@/common/notifications/notices.service";
import { OwnPresenceService } from "@/common/users/own-presence.service";
import { Controller } from "@/controller";
import { desktopNotifications } from "@/device/desktop-notifications";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { type Overlay, overlayStack } from "@/ui/overlay/overlay-stack";
import { SideMenuService } from "@/ui/side-menu/side-menu.service";
import { articleIdOf, type ArticleNames, type Notification } from "./notification";
import { countUnread, markedGroups, unreadBeyond } from "./notification-list";
import { openCause, openTask } from "./open-cause";

const FIRST_LOAD_DELAY = 1000;
const FIRST_SHOWN = 20;
const FEW = 2;
const MORE = 100;
const FIRST_RETRY_DELAY = 3000;
const LONGER_BY = 10_000;
const LONGEST_RETRY_DELAY = 180_000;
/** Whoever plays with the filter, each time within this time after the one before, finds out something. */
const PLAYFUL = 5;
const PLAY_TIME = 4000;

/** What has happened to the person lately, in a panel beside every screen. */
export class MyNotificationsController extends Controller implements Overlay {
  private readonly data = inject(BadgeDataService);
  private readonly totals = inject(BadgeTotalsService);
  private readonly notifications = inject(NotificationFactory);

  isOpen = false;
  /** It is to be seen, and takes input. */
  isReady = false;
  showOnlyUnseen = false;
  private history?: Notification[];
  /** When the person has looked here last, before this visit of the app. */
  private lastDisplay?: string;
  articleNames: ArticleNames = { infos: {}, otherwise: t("common.text.loading") };
  /** Missing until the back end has answered. It does not follow each badge: there may be thousands. */
  list?: readonly Notification[];
  /** The part of it that has rows. */
  shown: readonly Notification[] = [];
  private mostShown = FIRST_SHOWN;
  private takeAway?: () => void;
  private retryDelay = FIRST_RETRY_DELAY;
  private retrying?: ReturnType<typeof setTimeout>;
  /** Of the filter, in a row. */
  private changes = 0;
  private playing?: ReturnType<typeof setTimeout>;
  private readonly load = new SharedLoad(async () => {
    const history = await inject(ServerErrorService).logged(
      "HomeController: Error loading badge history, load again later",
      this.data.loadBadgeHistoryForUser(),
    );
    return () => this.take(history);
  });

  constructor() {
    super();
    this.untilEnd(
      inject(VlUpdateService).afterStartup(() => this.refreshAfter(FIRST_LOAD_DELAY)),
      appEvents.on("badges:new-badges", () => {
        if (this.isOpen) this.makeList();
        this.refreshAfter(this.isOpen ? 0 : FIRST_LOAD_DELAY);
      }),
      // The navigation knows no single tasks.
      appEvents.on("push-notification:clicked", ({ taskContainerId = "", taskId }) => {
        if (taskId) openTask(taskContainerId, taskId);
      }),
      appEvents.on("close-all-modals", () => this.dismiss()),
      () => clearTimeout(this.retrying),
      () => this.dismiss(),
    );
  }

  /** Where what the person has seen before begins; nowhere while nothing is new. */
  get firstOld(): number {
    if (this.showOnlyUnseen) return 0;
    const { lastDisplay = "" } = this;
    const index = this.shown.findIndex(({ createdAt }) => createdAt && createdAt < lastDisplay);
    return index < 0 ? this.shown.length : index;
  }

  get unreadExists(): boolean {
    return this.totals.totals.all > 0 || countUnread(this.history ?? []) > 0;
  }

  show(): void {
    if (this.isOpen) return;
    this.isOpen = true;
    this.mostShown = FIRST_SHOWN;
    this.draw();
    void this.getReady();
  }

  /** What follows has the whole page drawn anew: nobody waits for that. */
  private async getReady(): Promise<void> {
    await untilDrawn();
    if (!this.isOpen || this.isReady) return;
    this.takeAway = overlayStack.add(this);
    this.isReady = true;
    void this.refresh();
    inject(NoticesService).closeAll();
    // Whoever looks for news may want to hear of it in time.
    desktopNotifications.askOnce();
  }

  dismiss(): void {
    if (!this.isOpen) return;
    this.isOpen = false;
    this.isReady = false;
    this.takeAway?.();
  }

  signedOut(): void {
    this.dismiss();
  }

  showMore(): void {
    this.mostShown += MORE;
    this.draw();
  }

  /** Shows only what is unseen, or all of it again. */
  toggleShowOnlySeen(): void {
    this.showOnlyUnseen = !this.showOnlyUnseen;
    this.mostShown = MORE;
    this.makeList();
    void this.refresh();
    this.rewardPlay();
  }

  async markAllAsRead(): Promise<void> {
    this.notifications.showWithSpinner();
    try {
      const failure = "BadgeCacheService: Error resetting all badges";
      await inject(ServerErrorService).told(failure, inject(BadgeCacheService).resetAllBadges());
    } catch {
      return;
    }
    this.notifications.success();
    void this.refresh();
  }

  showPauses(event: Event): void {
    void inject(OwnPresenceService).showNotificationSettingsActionSheet(event);
  }

  open(notification: Notification): void {
    if (openCause(notification)) this.dismiss();
  }

  private rewardPlay(): void {
    clearTimeout(this.playing);
    this.playing = setTimeout(() => (this.changes = 0), PLAY_TIME);
    if (++this.changes !== PLAYFUL) return;
    this.notifications.success();
    inject(SideMenuService).doNotCloseOnMouseMove();
  }

  private makeList(): void {
    if (!this.history) return;
    const isIncomplete = this.totals.totals.all > countUnread(this.history);
    const all = isIncomplete ? [...this.history, ...unreadBeyond(this.history)] : this.history;
    void this.loadArticleNames(all);
    const wanted = this.showOnlyUnseen ? all.filter(({ seen }) => !seen) : all;
    this.list = markRaw([...markedGroups(), ...wanted]);
    if (this.isOpen) this.draw();
    else void this.drawAhead();
  }

  private draw(): void {
    this.shown = markRaw(this.list?.slice(0, this.mostShown) ?? []);
  }

  /** The panel opens at once. Nobody waits for it yet: all of its rows at a time would stop who does something. */
  private async drawAhead(): Promise<void> {
    const user = inject(UserService);
    const { signInNumber } = user;
    this.mostShown = FIRST_SHOWN;
    for (let drawn = FEW; drawn <= FIRST_SHOWN; drawn += FEW) {
      await untilIdle();
      // Rows ask for what they name, and while somebody signs out, this frame is still there.
      if (this.isOpen || signInNumber !== user.signInNumber) return;
      this.shown = markRaw([
        ...this.list!.slice(0, drawn),
        ...this.shown.slice(drawn, FIRST_SHOWN),
      ]);
    }
  }

  /** Tries until it has worked, or until the frame is gone. */
  private async refresh(): Promise<void> {
    clearTimeout(this.retrying);
    try {
      await this.load.runAgain();
      this.retryDelay = FIRST_RETRY_DELAY;
    } catch {
      if (this.hasEnded) return;
      this.refreshAfter(this.retryDelay);
      if (this.retryDelay < LONGEST_RETRY_DELAY) this.retryDelay += LONGER_BY;
    }
  }

  private refreshAfter(delay: number): void {
    clearTimeout(this.retrying);
    this.retrying = setTimeout(() => void this.refresh(), delay);
  }

  private take({ lastDisplay, badges }: BadgeHistory): void {
    if (!badges) throw new Error("The answer holds no notifications");
    // What was new when the person came stays so for this visit.
    this.lastDisplay ??= lastDisplay;
    this.history = markRaw(badges);
    this.makeList();
    if (this.isOpen) this.data.setHistorySeenDate().catch(() => undefined);
  }

  private async loadArticleNames(notifications: readonly Notification[]): Promise<void> {
    const { infos } = this.articleNames;
    const ids = new Set(notifications.map(articleIdOf).filter((id) => id && !(id in infos)));
    if (ids.size === 0) return;
    try {
      const found = await inject(ArticleCacheService).findArticleInfos([...ids] as string[]);
      const named = Object.fromEntries(found.map((info) => [info.articleId, info]));
      const otherwise = t("mynotifications.label.does_not_exist_anymore");
      this.articleNames = { infos: { ...infos, ...named }, otherwise };
    } catch (error) {
      const errors = inject(ServerErrorService);
      const isGone = errors.notFound(error);
      if (!isGone) vlRemoteLogger.error("HomeController: Error loading article infos", error);
      this.articleNames.otherwise = isGone
        ? t("mynotifications.label.does_not_exist_anymore")
        : t("common.label.loading_error");
    }
  }
}
