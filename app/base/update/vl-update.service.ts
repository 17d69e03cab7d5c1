import { appEvents, type AppEvents } from "@/base/events/app-events";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { UserService } from "@/base/session/user.service";
import { wait } from "@/base/utils/wait";
import { Config } from "@/config";
import { inject } from "@/registry";
import { CallbackList, guard } from "./callback-list";
import { type DelayedCallResult, DelayedCalls, type Work } from "./delayed-calls";
import { listenToResume, type ResumeKind } from "./resume-triggers";
import { VlTaskPoolService } from "./vl-task-pool.service";

/** What a push notification tells. Notifications add the fields that they read. */
export interface PushNotificationRecord {
  notId?: string;
}

declare module "@/base/events/app-events" {
  interface AppEvents {
    "vl-startup-completed": void;
    "update-service:after-startup": void;
    "push-notification:new": PushNotificationRecord;
    "push-notification:clicked": PushNotificationRecord;
    "push-notification:tasks-finished": { notId?: string };
    "group:new": unknown;
    "channel:new": unknown;
    "groups:change-group": unknown;
    "badges:event:changed": unknown;
    "badges:member:changed": unknown;
    "language:changed": { lang: string };
  }
}

/**
 * Through this hub the app learns of its own life: the phases of the start, sign-in and sign-out,
 * coming back to the front, push notifications, and the time that passes. Services register a
 * callback under a short key of their own, mostly while they are made.
 */
export class VlUpdateService {
  private readonly user = inject(UserService);

  private readonly startup = new CallbackList("startupCallbackMap", "startup");
  private readonly afterStartupCalls = new CallbackList("afterStartupCallbackMap", "after startup");
  private readonly resume = new CallbackList<ResumeKind>("resumeCallbackMap", "resume");
  private readonly signInCalls = new CallbackList("onSignInCallbackMap", "user signed in");
  private readonly signOutCalls = new CallbackList("onSignOutCallbackMap", "user signed out");
  private readonly pushNew = new CallbackList<PushNotificationRecord>(
    "onPushNotificationNewMap",
    "new push notification",
  );
  private readonly pushClicked = new CallbackList<PushNotificationRecord>(
    "onPushNotificationClickedMap",
    "clicked push notification",
  );
  private readonly changeGroup = new CallbackList<unknown>(
    "onChangeGroupMap",
    "changed group high priority",
  );
  private readonly changeGroupLowPriority = new CallbackList<unknown>(
    "onChangeGroupMap",
    "changed group low priority",
  );
  private readonly browserPauseOrResume = new CallbackList<boolean>(
    "onBrowserPauseOrResumeMap",
    "browser status changed",
  );

  private readonly newGroup = this.whileSignedIn("group:new", "onNewGroupMap", "new group");
  private readonly newChannel = this.whileSignedIn("channel:new", "onNewChannelMap", "new channel");
  private readonly changedEvent = this.whileSignedIn(
    "badges:event:changed",
    "onChangedEventMap",
    "event changed",
  );
  private readonly changedMember = this.whileSignedIn(
    "badges:member:changed",
    "onChangedMemberMap",
    "member changed",
  );
  private readonly changedLanguage = this.always(
    "language:changed",
    "onChangedLanguageMap",
    "language changed",
  );
  private readonly userRoleChanged = this.always(
    "usertoken:role-changed",
    "onUserRoleChangedMap",
    "user role changed",
  );

  private readonly intervals = new Map<string, ReturnType<typeof setInterval>>();
  private readonly delayed = new DelayedCalls(() => this.activeGroupId);
  private hasStarted = false;
  private isAfterStartup = false;
  private activeGroupId?: string;
  private switchingSoonTo?: string;

  private readonly triggers = listenToResume({
    onResume: (kind) => this.resumed(kind),
    onBrowserPauseOrResume: (isPaused) => void this.browserPauseOrResume.call(isPaused),
  });

  constructor() {
    appEvents.on("vl-startup-completed", () => this.runStartupPhases());
    appEvents.on("user:signin", () => setTimeout(() => this.signInCalls.call(), 50));
    appEvents.on("user:signout", () => {
      this.signOutCalls.call();
      this.user.userSignOutCompleted();
    });
    appEvents.on("groups:change-group", (change) => {
      if (!this.user.signedIn()) return;
      this.changeGroup.call(change);
      this.changeGroupLowPriority.call(change);
    });
    appEvents.on("push-notification:new", (push) => void this.pushed(this.pushNew, "new", push));
    appEvents.on(
      "push-notification:clicked",
      (push) => void this.pushed(this.pushClicked, "clicked", push),
    );
  }

  /** Calls at the start, or now when the app has started. */
  onStartup(key: string, callback: () => void): void {
    if (this.hasStarted) callback();
    else this.startup.add(key, callback);
  }

  /** Calls when the first screen has had its turn, or now when that is past. */
  afterStartup(key: string, callback: () => void, allowReplace?: boolean): void {
    if (this.isAfterStartup) callback();
    else this.afterStartupCalls.add(key, callback, allowReplace);
  }

  /** Calls whenever somebody signed in may have missed something. */
  onResumeOrOnline(
    key: string,
    callback: (kind: ResumeKind) => void,
    allowReplace?: boolean,
  ): void {
    this.resume.add(key, callback, allowReplace);
  }

  onSignInAndSignOut(
    key: string,
    onSignIn?: () => void,
    onSignOut?: () => void,
    allowReplace = false,
  ): void {
    if (this.signInCalls.refuses(key, allowReplace)) return;
    if (this.signOutCalls.refuses(key, allowReplace)) return;
    if (onSignIn) this.signInCalls.add(key, onSignIn, allowReplace);
    if (onSignOut) this.signOutCalls.add(key, onSignOut, allowReplace);
  }

  /** Both callbacks answer a promise, for which the device keeps the app awake. */
  onPushNotification(
    key: string,
    onNew?: (push: PushNotificationRecord) => Promise<unknown>,
    onClicked?: (push: PushNotificationRecord) => Promise<unknown>,
  ): void {
    if (this.pushNew.refuses(key) || this.pushClicked.refuses(key)) return;
    if (onNew) this.pushNew.add(key, onNew);
    if (onClicked) this.pushClicked.add(key, onClicked);
  }

  onNewGroup(key: string, callback: (payload: AppEvents["group:new"]) => void): void {
    this.newGroup.add(key, callback);
  }

  onNewChannel(key: string, callback: (payload: AppEvents["channel:new"]) => void): void {
    this.newChannel.add(key, callback);
  }

  /** Those of low priority are called last, and may stand beside one of high priority. */
  onChangeGroup(
    key: string,
    callback: (payload: AppEvents["groups:change-group"]) => void,
    lowPriority = false,
  ): void {
    if (lowPriority) this.changeGroupLowPriority.add(key, callback, true);
    else if (!this.changeGroupLowPriority.refuses(key)) this.changeGroup.add(key, callback);
  }

  onChangedEvent(
    key: string,
    callback: (payload: AppEvents["badges:event:changed"]) => void,
    allowReplace?: boolean,
  ): void {
    this.changedEvent.add(key, callback, allowReplace);
  }

  onChangedMember(
    key: string,
    callback: (payload: AppEvents["badges:member:changed"]) => void,
  ): void {
    this.changedMember.add(key, callback);
  }

  onChangedLanguage(
    key: string,
    callback: (payload: AppEvents["language:changed"]) => void,
    allowReplace?: boolean,
  ): void {
    this.changedLanguage.add(key, callback, allowReplace);
  }

  onUserRoleChanged(
    key: string,
    callback: (payload: AppEvents["usertoken:role-changed"]) => void,
    allowReplace?: boolean,
  ): void {
    this.userRoleChanged.add(key, callback, allowReplace);
  }

  /** Browser only: the window has lost (true) or found (false) the focus. */
  onBrowserPauseOrResume(
    key: string,
    callback: (isPaused: boolean) => void,
    allowReplace?: boolean,
  ): void {
    this.browserPauseOrResume.add(key, callback, allowReplace);
  }

  /** Repeats while somebody is signed in and online. The first period of a key stays. */
  onInterval(key: string, callback: () => void, periodMs: number): void {
    if (this.intervals.has(key)) return;
    const tick = () => {
      if (this.isSignedInAndOnline()) guard("interval triggered", key, callback);
    };
    this.intervals.set(key, setInterval(tick, periodMs));
  }

  removeInterval(key: string): void {
    clearInterval(this.intervals.get(key));
    this.intervals.delete(key);
  }

  isOnline(): boolean {
    return this.triggers.isOnline;
  }

  isPaused(): boolean {
    return this.triggers.isPaused;
  }

  isRecentlyResumed(): boolean {
    return this.triggers.isRecentlyResumed();
  }

  setPausedIfNotRecentlyResumed(): boolean {
    if (this.isRecentlyResumed()) return false;
    this.triggers.isPaused = true;
    return true;
  }

  /**
   * Runs background work after a wait, in the task pool. Answers what came of it and never fails:
   * whoever needs the outcome of the work takes it there.
   */
  callWithDelayAndLowPrio(key: string, delayMs: number, work: Work): Promise<DelayedCallResult> {
    return this.delayed.run(key, delayMs, work, { needsSignIn: true });
  }

  callWithDelayAndLowPrioWithoutSignInCheck(
    key: string,
    delayMs: number,
    work: Work,
  ): Promise<DelayedCallResult> {
    return this.delayed.run(key, delayMs, work, { needsSignIn: false });
  }

  /** As `callWithDelayAndLowPrio`, unless another group is active by then. */
  callWithDelayAndLowPrioGroupSpecific(
    key: string,
    groupId: string,
    delayMs: number,
    work: Work,
    skipSignInCheck = false,
  ): Promise<DelayedCallResult> {
    return this.delayed.run(key, delayMs, work, { needsSignIn: !skipSignInCheck, groupId });
  }

  /** Calls after a wait if the same person is still signed in. */
  callWithDelay(delayMs: number, work: () => void): void {
    this.delayed.callLater(delayMs, work);
  }

  callWithDelayGroupSpecific(groupId: string, delayMs: number, work: () => void): void {
    this.delayed.callLater(delayMs, work, groupId);
  }

  /** Works through the items one by one, each some time after the one before. A failure ends it. */
  async callAsChainWithDelayBetweenEach<T>(
    items: readonly T[],
    work: (item: T) => unknown,
    delayMs = 0,
  ): Promise<void> {
    for (const item of items) {
      await wait(delayMs);
      await work(item);
    }
  }

  setActiveGroupId(groupId?: string): void {
    this.activeGroupId = groupId;
  }

  /** The group, channel or form that a tapped push notification is about to open. */
  setSwitchingVerySoonToAnotherEntity(id?: string): void {
    this.switchingSoonTo = id;
  }

  getSwitchingVerySoonToAnotherEntity(): string | undefined {
    return this.switchingSoonTo;
  }

  private runStartupPhases(): void {
    this.hasStarted = true;
    this.startup.call();
    setTimeout(() => {
      this.isAfterStartup = true;
      Config.startupCompleted = true;
    }, 100);
    setTimeout(() => {
      appEvents.emit("update-service:after-startup");
      this.afterStartupCalls.call();
    }, 200);
  }

  private resumed(kind: ResumeKind): void {
    inject(VlTaskPoolService).increaseMaxParallelTasksTemporary();
    if (this.isSignedInAndOnline()) this.resume.call(kind, kind);
  }

  private isSignedInAndOnline(): boolean {
    return this.user.signedIn() && this.isOnline();
  }

  /** The device ends its background task when everybody is done, or as soon as somebody fails. */
  private async pushed(
    callbacks: CallbackList<PushNotificationRecord>,
    kind: "new" | "clicked",
    push: PushNotificationRecord,
  ): Promise<void> {
    if (this.user.signedIn()) {
      const calls = callbacks.call(push);
      for (const { key, result } of calls) {
        if (result instanceof Promise) continue;
        vlRemoteLogger.error(`onPushNotification ${kind} callback is no promise, key: ${key}`);
      }
      await Promise.all(calls.map(({ result }) => result)).catch(() => undefined);
    }
    appEvents.emit("push-notification:tasks-finished", { notId: push.notId });
  }

  private always<K extends keyof AppEvents>(event: K, name: string, kind: string) {
    const callbacks = new CallbackList<AppEvents[K]>(name, kind);
    appEvents.on(event, (payload) => void callbacks.call(payload));
    return callbacks;
  }

  private whileSignedIn<K extends keyof AppEvents>(event: K, name: string, kind: string) {
    const callbacks = new CallbackList<AppEvents[K]>(name, kind);
    appEvents.on(event, (payload) => {
      if (this.user.signedIn()) callbacks.call(payload);
    });
    return callbacks;
  }
}
