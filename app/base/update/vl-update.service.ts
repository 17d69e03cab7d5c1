import { type AppEvents, appEvents } from "@/base/events/app-events";
import { CallbackList } from "@/base/events/callback-list";
import { afterSignOut } from "@/base/session/sign-out";
import { UserService } from "@/base/session/user.service";
import { inTime } from "@/base/utils/in-time";
import { Config } from "@/config";
import { inject } from "@/registry";
import { listenToResume, type ResumeKind } from "./resume-triggers";
import { VlTaskPoolService } from "./vl-task-pool.service";

/** Phones stop an app that is not done in time. */
const LONGEST_BACKGROUND_WORK = 15_000;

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
    "badges:event:changed": { groupId: string; eventId: string; type: string };
    "badges:member:changed": { groupId: string; memberId: string };
    "language:changed": { lang: string };
    /** Nobody is signed in, and what the app shows to everybody may be old: the line was gone. */
    "visitor:online": void;
  }
}

type GroupChange = AppEvents["groups:change-group"];

/** The device keeps the app awake until the promise has settled. */
type PushCallback = (push: PushNotificationRecord) => Promise<unknown>;

/**
 * Through this hub the app learns of its own life: the phases of the start, coming back to the front,
 * push notifications, and the time that passes. Every subscription answers the function that ends it.
 */
export class VlUpdateService {
  private readonly user = inject(UserService);

  private readonly startup = new CallbackList();
  private readonly afterStartupCalls = new CallbackList();
  private readonly resume = new CallbackList<ResumeKind>();
  private readonly signIn = new CallbackList();
  private readonly pushNew = new CallbackList<PushNotificationRecord>();
  private readonly pushClicked = new CallbackList<PushNotificationRecord>();
  private readonly changeGroup = new CallbackList<GroupChange>();
  private readonly changeGroupLowPriority = new CallbackList<GroupChange>();
  private readonly browserPauseOrResume = new CallbackList<boolean>();

  private hasStarted = false;
  private isAfterStartup = false;

  private readonly triggers = listenToResume({
    onResume: (kind) => this.resumed(kind),
    onBrowserPauseOrResume: (isPaused) => void this.browserPauseOrResume.call(isPaused),
  });

  constructor() {
    appEvents.on("vl-startup-completed", () => this.runStartupPhases());
    appEvents.on("user:signin", () => setTimeout(() => this.signIn.call(), 50));
    appEvents.on("groups:change-group", (change) => {
      if (!this.user.signedIn()) return;
      this.changeGroup.call(change);
      this.changeGroupLowPriority.call(change);
    });
    appEvents.on("push-notification:new", (push) => void this.pushed(this.pushNew, push));
    appEvents.on("push-notification:clicked", (push) => void this.pushed(this.pushClicked, push));
  }

  /** Calls at the start, or now when the app has started. */
  onStartup(callback: () => void): () => void {
    return callOnce(this.startup, this.hasStarted, callback);
  }

  /** Calls when the first screen has had its turn, or now when that is past. */
  afterStartup(callback: () => void): () => void {
    return callOnce(this.afterStartupCalls, this.isAfterStartup, callback);
  }

  /** Calls whenever somebody signed in may have missed something. */
  onResumeOrOnline(callback: (kind: ResumeKind) => void): () => void {
    return this.resume.add(callback);
  }

  /** Whoever needs only the second uses `afterSignOut`. */
  onSignInAndSignOut(onSignIn: () => void, onSignOut: () => void): () => void {
    const endings = [this.signIn.add(onSignIn), afterSignOut(onSignOut)];
    return () => endings.forEach((end) => end());
  }

  onPushNotification({ onNew, onClicked }: { onNew?: PushCallback; onClicked?: PushCallback }) {
    const endings = [
      onNew && this.pushNew.add(onNew),
      onClicked && this.pushClicked.add(onClicked),
    ];
    return () => endings.forEach((end) => end?.());
  }

  /** Those of low priority are called last. */
  onChangeGroup(callback: (change: GroupChange) => void, lowPriority = false): () => void {
    return (lowPriority ? this.changeGroupLowPriority : this.changeGroup).add(callback);
  }

  readonly onNewGroup = this.whileSignedIn("group:new");
  readonly onNewChannel = this.whileSignedIn("channel:new");
  readonly onChangedMember = this.whileSignedIn("badges:member:changed");

  /** Browser only: the window has lost (true) or found (false) the focus. */
  onBrowserPauseOrResume(callback: (isPaused: boolean) => void): () => void {
    return this.browserPauseOrResume.add(callback);
  }

  /** Repeats while somebody is signed in and online. */
  onInterval(callback: () => void, periodMs: number): () => void {
    const timer = setInterval(() => this.isSignedInAndOnline() && callback(), periodMs);
    return () => clearInterval(timer);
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
    if (this.isSignedInAndOnline()) this.resume.call(kind);
    else if (kind === "Online" && !this.user.signedIn()) appEvents.emit("visitor:online");
  }

  private isSignedInAndOnline(): boolean {
    return this.user.signedIn() && this.isOnline();
  }

  /** The device ends its background task when everybody is done, or as soon as somebody fails or hangs. */
  private async pushed(
    callbacks: CallbackList<PushNotificationRecord>,
    push: PushNotificationRecord,
  ): Promise<void> {
    if (this.user.signedIn()) {
      const work = Promise.all(callbacks.call(push));
      await inTime(LONGEST_BACKGROUND_WORK, work).catch(() => undefined);
    }
    appEvents.emit("push-notification:tasks-finished", { notId: push.notId });
  }

  /** The subscription to an event that concerns only whoever is signed in. */
  private whileSignedIn<K extends keyof AppEvents>(event: K) {
    return (callback: (payload: AppEvents[K]) => void): (() => void) =>
      appEvents.on(event, (payload) => {
        if (this.user.signedIn()) callback(payload);
      });
  }
}

function callOnce(phase: CallbackList, isPast: boolean, callback: () => void): () => void {
  if (!isPast) return phase.add(callback);
  callback();
  return () => undefined;
}
