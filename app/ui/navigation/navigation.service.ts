import type { RouteLocationRaw } from "vue-router";
import { appEvents } from "@/base/events/app-events";
import { VlKeyboardService } from "@/base/keyboard/vl-keyboard.service";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { ActiveItems } from "@/base/router/active-items";
import { appRouter, type StateName } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { wait } from "@/base/utils/wait";
import { Config } from "@/config";
import { onVisits } from "@/controller";
import { Live } from "@/live";
import { inject } from "@/registry";
import { leaveDialogs } from "@/ui/modal/leave-dialogs";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { addressOf, type AddressValues } from "./address";
import { HeaderBackButton } from "./header-back-button";
import {
  DASHBOARD,
  NavigationHistory,
  type NavigationHistoryEntry,
  placeAt,
} from "./navigation-history";
import { sayNotSignedIn } from "./not-signed-in";
import { type PlaceType, PLACES } from "./places";
import { openPushed } from "./push-tap";
import { onSwipeRight } from "./swipe-right";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** Somebody has come from the user's area into the administration, or has left it. */
    "app-admin-console-opened-or-closed": { opened: boolean };
    "calendar:change-calendar": { calendarId?: string };
    /** Somebody who is not signed in has tapped a notification, and knows that he has to. */
    "navigation:sign-in-wanted": void;
  }
}

/** Time for the phone to take its keyboard away, so that the next screen has its full height. */
const KEYBOARD_DELAY = 100;
const HANDOVER_DELAY = 100;

export interface PageOptions {
  /** The page keeps the menu button in its header, as long as one stays there. */
  noBackButton?: boolean;
}

type GroupTab = "messages" | "events" | "documents" | "members";

/** From a page with a back button: the area that it leads up to, where that is not simply the place before. */
type WayUp = (before: NavigationHistoryEntry) => PlaceType | undefined;

interface OpenOptions extends PageOptions {
  /** Another state than the usual one of the place, such as a tab of the group. */
  state?: StateName;
  /** More for the address than the id of the place. */
  values?: AddressValues;
  /** The browser's own buttons don't lead back to the address that is left. */
  replaces?: boolean;
}

/**
 * Moves people between the areas of the app, and back and forward through the places where they have
 * been. It also names the group, channel or link that is the active one.
 */
export class NavigationService extends Live {
  private readonly user = inject(UserService);
  private readonly notifications = inject(NotificationFactory);
  private readonly activeItems = inject(ActiveItems);
  private readonly history = new NavigationHistory();

  readonly headerBackButton = new HeaderBackButton();
  /** The group or channel that was opened from the menu: its page keeps the menu button. */
  private openedFromMenu?: string;
  /** Of the page that is open, each its own. */
  private wayUp?: WayUp;
  /** Leave what has opened in a page in place of its content, the last one last. */
  private readonly innerPages: (() => void)[] = [];

  constructor() {
    super();
    const restart = () => this.history.restart();
    const update = inject(VlUpdateService);
    update.onSignInAndSignOut(restart, restart);
    update.onPushNotification({ onClicked: async (push) => openPushed(this, push) });
    appEvents.on("push-notification:clicked", async (push) => {
      if (this.user.signedIn()) return;
      // Not only the navigation follows it.
      const openLater = () => appEvents.emit("push-notification:clicked", push);
      if (await sayNotSignedIn(openLater)) appEvents.emit("navigation:sign-in-wanted");
    });
    // Links and the browser's own buttons open places without asking here.
    appRouter.afterEach((to, _from, failure) => {
      const place = failure ? undefined : placeAt(to);
      if (place) this.arriveAt(place);
    });
    appEvents.on("navigate-request:home", () => this.replaceByHome());
    appEvents.on("tenant-suspended", () => void this.showSuspended());
  }

  // Areas

  /** Opens the dashboard for whoever is signed in. */
  navigateToHome(): void {
    if (this.user.signedIn()) void this.navigateToDashboard();
  }

  /** For an address that leads nowhere, or no longer: whoever came back to it would go home again. */
  replaceByHome(values?: AddressValues): void {
    if (this.user.signedIn()) void this.openOnly("dashboard", { replaces: true, values });
  }

  navigateToDashboard = () => this.openOnly("dashboard");
  navigateToChatsAndGroups = () => this.openOnly("chatsAndGroups");
  navigateToFavorites = () => this.openOnly("favorites");
  navigateToUserdirectory = () => this.openOnly("userdirectory");
  navigateToMyArticles = () => this.openOnly("myArticles");
  navigateToMyDocuments = () => this.openOnly("myDocuments");
  navigateToLinks = () => this.openOnly("links");
  /** With a tag, only those that have it. */
  navigateToAllTasks = (tagId?: string) =>
    this.open({ type: "taskContainer", id: "all" }, { values: { tagId } });
  /** It opens above all tasks. */
  navigateToTask = (taskId: string) =>
    this.open({ type: "taskContainer", id: "all" }, { values: { taskId } });
  navigateToTaskContainer = (id: string) => this.open({ type: "taskContainer", id });
  navigateToMap = (id: string) => this.open({ type: "map", id });
  /** With a form, the page opens it. */
  navigateToFormTemplate = (id: string, formId?: string) =>
    this.open({ type: "formTemplate", id }, { values: { formId } });
  navigateToDocumentDispatchDefinition = (id: string) =>
    this.open({ type: "documentDispatchDefinition", id });

  /**
   * Several ids are joined by commas. Without any, the calendar shows what it showed last. Of an entry that
   * repeats, the day says which one is meant.
   */
  navigateToCalendar = (calendarIds?: string, entryId?: string, day?: string) =>
    this.open({ type: "calendar", id: calendarIds }, { values: { entryId, day } });

  // Groups, channels and quick links

  navigateToGroup = (groupId: string, options?: PageOptions) =>
    this.open({ type: "group", id: groupId }, options);

  navigateToMessage = (groupId: string, messageId?: string) =>
    this.openTab("messages", groupId, { messageId });
  navigateToGroupEventTab = (groupId: string, eventId?: string) =>
    this.openTab("events", groupId, { eventId });
  /** The page asks for the event anew before it shows it. */
  navigateToGroupEventTabWithReload = (groupId: string, eventId: string) =>
    this.openTab("events", groupId, { eventId, reloadEvent: true });
  navigateToGroupEventTabWithoutGroupId = (eventId: string) =>
    this.openTab("events", undefined, { eventId });
  navigateToGroupDocumentsTab = (groupId: string) => this.openTab("documents", groupId);
  navigateToGroupMembersTab = (groupId: string) => this.openTab("members", groupId);
  /** Opens the chat with one other person. */
  navigateToRapidGroupWithUserId = (userId: string) =>
    this.openTab("messages", undefined, { userId });

  navigateToChannel = (
    channelId: string,
    { articleId, ...options }: PageOptions & { articleId?: string } = {},
  ) => this.open({ type: "channel", id: channelId }, { ...options, values: { articleId } });

  navigateToExternalContent = (linkId: string) => this.open({ type: "external", id: linkId });

  /** Opens the page of an event in its group. No dialog covers it. */
  async showEventDetailsModal(groupId: string, eventId: string): Promise<void> {
    if (await leaveDialogs()) await this.navigateToGroupEventTab(groupId, eventId);
  }

  // The administration, the public area and everything else

  /** Its menu shows what is there. */
  async navigateToAppAdminRealm(): Promise<void> {
    this.activeItems.open();
    await this.navigateInAppAdminRealm("app-admin.main.dashboard");
    this.broadcastAppAdminConsoleOpenedOrClosed(true);
  }

  navigateInAppAdminRealm(state: StateName, params?: AddressValues): Promise<void> {
    this.history.record({ type: "app-admin-realm", id: state, params });
    return this.navigate(state, params);
  }
  navigateToExternalContentInPublicArea = (linkId: string) =>
    this.navigate("public.main.externalcontent", { linkId });

  /** Changes the screen and nothing else: the history does not know of it. */
  async navigate(state: StateName, values?: AddressValues, replaces = false): Promise<void> {
    const address = addressOf(state, values);
    const change = replaces ? appRouter.replace(address) : appRouter.push(address);
    // The router has told why a screen could not be opened.
    await change.catch(() => undefined);
  }

  /** What `navigateToHome` does but for going there, for whoever leads an address to the dashboard. */
  enterHome(): RouteLocationRaw {
    this.history.record(DASHBOARD);
    this.activeItems.open();
    return addressOf(PLACES.dashboard.state);
  }

  // What pages tell when they open, by whatever way

  pushGroupToHistory(groupId?: string): void {
    if (!groupId) return;
    this.history.arrive({ type: "group", id: groupId });
    this.chooseHeaderButton(groupId);
  }

  /** Goes nowhere: the page of the channel is open, and its place becomes the current one. */
  navigateToChannelInternal(channelId: string): void {
    this.history.arrive({ type: "channel", id: channelId });
    this.activeItems.open({ channelId });
    this.chooseHeaderButton(channelId);
  }

  /** Goes nowhere, either: the page of the link is open. */
  navigateToExternalContentInternal(linkId: string): void {
    this.history.arrive({ type: "external", id: linkId });
    this.activeItems.open({ linkId });
  }

  /** Lets the back button of the header, and a swipe, lead away from the page that is being set up. */
  initSwipeBackFunction(wayUp: WayUp): void {
    let stopListening = () => {};
    onVisits(
      () => {
        this.wayUp = wayUp;
        if (!Config.isMobileOrTablet) return;
        // Beside the menu button, the same swipe opens the menu.
        stopListening = onSwipeRight(() => {
          if (this.headerBackButton.isShown) this.goBackInHistory(true);
        });
      },
      () => {
        stopListening();
        // A page that is new has opened before the former one hears that it is left.
        if (this.wayUp !== wayUp) return;
        this.wayUp = undefined;
        this.headerBackButton.hideSoon();
      },
    );
  }

  // Back and forward

  get isBackAvailable(): boolean {
    return this.innerPages.length > 0 || this.history.near(-1) !== undefined;
  }

  get isForwardAvailable(): boolean {
    return this.history.near(1) !== undefined;
  }

  /** Without an earlier place, the dashboard opens. Answers no where somebody was there already. */
  goBackInHistory(isSilent = false): boolean {
    const leaveInnerPage = this.innerPages.at(-1);
    if (leaveInnerPage) {
      leaveInnerPage();
      return true;
    }
    if (!this.user.signedIn()) return goBackInPublicArea();
    const target = this.history.near(-1);
    if (!target) {
      const wasThere = appRouter.currentRoute.value.name === PLACES.dashboard.state;
      void this.navigateToDashboard();
      return !wasThere;
    }
    if (!isSilent) this.notifications.back();
    const area = this.headerBackButton.isShown ? this.wayUp?.(target) : undefined;
    if (this.headerBackButton.isShown) this.headerBackButton.hide();
    if (area) {
      this.history.move(-1);
      void this.openOnly(area);
    } else {
      void this.move(-1, target);
    }
    return true;
  }

  /** Something opens in place of the page's content. Until the answered function is called, going back leaves that. */
  openInnerPage(leave: () => void): () => void {
    this.innerPages.push(leave);
    return () => void this.innerPages.splice(this.innerPages.indexOf(leave), 1);
  }

  goForwardInHistory(): void {
    const target = this.history.near(1);
    if (!target) return;
    this.notifications.forward();
    void this.move(1, target);
  }

  /** For a page that may stop whoever leaves it: what it gets back makes its place the current one again. */
  keepPlace(): () => void {
    const stay = this.history.keep();
    const items = { ...this.activeItems };
    return () => {
      stay();
      this.activeItems.open(items);
    };
  }

  broadcastAppAdminConsoleOpenedOrClosed(opened = false): void {
    setTimeout(() => {
      appEvents.emit("app-admin-console-opened-or-closed", { opened });
    }, HANDOVER_DELAY);
  }

  /** Opens a place that exists once. */
  private openOnly(type: PlaceType, options?: OpenOptions): Promise<void> {
    return this.open({ type, id: PLACES[type].id }, options);
  }

  private openTab(tab: GroupTab, groupId?: string, values?: AddressValues): Promise<void> {
    return this.open({ type: "group", id: groupId }, { state: `home.main.group.${tab}`, values });
  }

  /** The calendar and the administration lead on by themselves, from wherever somebody came there. */
  private arriveAt(place: NavigationHistoryEntry): void {
    const { type, id } = place;
    const leadsOn = type === "calendar" || type === "app-admin-realm";
    if (!leadsOn || this.history.current?.type !== type) this.history.arrive(place);
    const idName = type === "app-admin-realm" ? undefined : PLACES[type].idName;
    this.activeItems.open(idName ? { [idName]: id } : {});
  }

  private chooseHeaderButton(id: string): void {
    if (id === this.openedFromMenu) this.headerBackButton.hideSoon();
    else this.headerBackButton.show();
  }

  private async open(entry: NavigationHistoryEntry, options?: OpenOptions): Promise<void> {
    if (!this.mayOpen(entry, () => this.open(entry, options))) return;
    this.openedFromMenu = options?.noBackButton ? entry.id : undefined;
    if (entry.id || entry.type !== "group") this.history.record(entry);
    await this.enter(entry, options);
  }

  private async move(by: -1 | 1, target: NavigationHistoryEntry): Promise<void> {
    if (!this.mayOpen(target, () => this.open(target))) return;
    const wasInAdministration = isInAdministration(this.history.current);
    this.history.move(by);
    void this.enter(target);
    const isNowInAdministration = isInAdministration(target);
    if (isNowInAdministration !== wasInAdministration) {
      this.broadcastAppAdminConsoleOpenedOrClosed(isNowInAdministration);
    }
  }

  /** Groups, channels and links need a sign-in. */
  private mayOpen({ type }: NavigationHistoryEntry, openLater: () => unknown): boolean {
    const isOpenToAll = type !== "group" && type !== "channel" && type !== "external";
    if (isOpenToAll || this.user.signedIn()) return true;
    void sayNotSignedIn(openLater);
    return false;
  }

  private async enter(
    { type, id, params }: NavigationHistoryEntry,
    { state, values, replaces }: OpenOptions = {},
  ): Promise<void> {
    if (type === "app-admin-realm") return this.navigate(id as StateName, params);
    const place = PLACES[type];
    if (!place) {
      vlRemoteLogger.error(`NavigationService, goBackInHistory: Unknown type ${type}, id: ${id}`);
      return;
    }
    const keyboard = inject(VlKeyboardService);
    if (keyboard.isKeyboardOpen()) {
      keyboard.closeKeyboard();
      await wait(KEYBOARD_DELAY);
    }
    const ids = place.idName ? { [place.idName]: id } : {};
    this.activeItems.open(ids);
    await this.navigate(state ?? place.state, { ...ids, ...place.values, ...values }, replaces);
    this.activeItems.switchingVerySoonToAnotherEntity = undefined;
    if (type === "calendar") {
      // Once the calendar stands, it reads its address again.
      setTimeout(() => appEvents.emit("calendar:change-calendar", { calendarId: id }));
    }
  }

  /** The router reads the first address before it goes anywhere else. */
  private async showSuspended(): Promise<void> {
    await appRouter.isReady().catch(() => undefined);
    await this.navigate("tenant-suspended");
  }
}

function isInAdministration(entry?: NavigationHistoryEntry): boolean {
  return entry?.type === "app-admin-realm";
}

/** Visitors have no places of their own. What was open before a sign-out is closed to them. */
function goBackInPublicArea(): boolean {
  const isThere = String(history.state?.back).startsWith("/public/");
  if (isThere) appRouter.back();
  return isThere;
}
