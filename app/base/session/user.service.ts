import { appEvents } from "@/base/events/app-events";
import { errorReports } from "@/base/log/error-reports";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { appRouter } from "@/base/router/app-router";
import { pageTitle } from "@/base/screen/page-title";
import { addToLeftBehind, dropWritten, leaveBehind, takeBack } from "@/base/storage/left-behind";
import { isSignInOver, signInToken } from "@/base/storage/sign-in-entries";
import { withoutNoting } from "@/base/storage/stored-entry";
import { LOCAL_PREFIX } from "@/base/storage/stored-names";
import { vlStorage } from "@/base/storage/vl-storage";
import { finishBeforeReload, reloadUnasked } from "@/base/utils/leave-page";
import { Live } from "@/live";
import { changedFamilies, type PermissionCode, readClaims } from "./token-claims";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** Somebody has signed in. */
    "user:signin": void;
    /** The identity is gone, the token not yet. `onSignOut` listens to it. */
    "user:sign-out": void;
    /** The signed-out screen stands. `afterSignOut` listens to it. */
    "user:signout": void;
    "outbound-authentication-user:sign-out": void;
    "usertoken:channels-have-changed": void;
    "usertoken:calendars-have-changed": void;
    "usertoken:maps-have-changed": void;
    "usertoken:links-have-changed": void;
  }
}

/**
 * Who is signed in, and what the token says of that person. Every question is answered at once, from
 * memory. The token itself comes and goes with the answers of the back end.
 */
export class UserService extends Live {
  private userId?: string;
  private alias?: string;
  private isAdmin = false;
  private isSuperior = false;
  private permissions = new Set<string>();
  private simulatesNormalRole = false;
  private isOutboundAuthenticationUser = false;

  private beforeSignOut?: () => Promise<unknown>;
  private pendingSignOut?: { promise: Promise<void>; complete: () => void };

  /** Counts sign-ins and sign-outs, so that an answer can be told from one of an earlier sign-in. */
  signInNumber = 0;

  constructor() {
    super();
    addEventListener("storage", (change) => this.followOtherWindow(change));
    // The browser's Back can show a page as it was left, long after its sign-in has ended.
    addEventListener("pageshow", ({ persisted }) => {
      if (persisted && isSignInOver()) this.beginAnew();
    });
    // While this window was starting, nobody heard of that.
    if (isSignInOver()) location.reload();
    const token = this.getToken();
    if (!token) return;
    try {
      this.readToken(token);
      // A window that heard late of the end of a sign-in has left its part then.
      takeBack(this.userId);
    } catch {
      // The sign-in has ended with it, and the app starts signed out.
    }
  }

  signIn(token: string): void {
    if (this.pendingSignOut) return;
    this.signInNumber++;
    this.store(token);
    takeBack(this.userId);
    appEvents.emit("user:signin");
  }

  /** Takes a renewed token. */
  store(token: string): void {
    if (token === this.getToken() || this.beginsAnew()) return;
    signInToken.value = token;
    this.readToken(token);
  }

  getToken(): string | undefined {
    return signInToken.value;
  }

  signedIn(): boolean {
    return Boolean(this.getToken());
  }

  getUserId(): string | undefined {
    return this.userId;
  }

  getUserAliasFromToken(): string | undefined {
    return this.alias;
  }

  hasRoleAdmin(): boolean {
    return this.isAdmin;
  }

  hasRoleSuperior(): boolean {
    return this.isSuperior;
  }

  hasRoleAdminOrSuperior(): boolean {
    return this.isAdmin || this.isSuperior;
  }

  isGroupOwner = (groupId: string) => this.may("O", groupId);
  isGroupAuthor = (groupId: string) => this.may("GA", groupId);
  isChannelOwner = (channelId: string) => this.may("CO", channelId);
  isChannelAuthor = (channelId: string) => this.may("CA", channelId);
  isCalendarOwner = (calendarId: string) => this.may("CAO", calendarId);
  isCalendarAuthor = (calendarId: string) => this.may("CAA", calendarId);
  isMapOwner = (mapId: string) => this.may("MO", mapId);
  isMapAuthor = (mapId: string) => this.may("MA", mapId);

  /** The person's account belongs to the company's identity provider, which ends it at sign-out too. */
  markAsOutboundAuthenticationUser(): void {
    this.isOutboundAuthenticationUser = true;
  }

  /** Sets the one function for which every sign-out waits. */
  doBeforeSignOut(work: () => Promise<unknown>): void {
    this.beforeSignOut = work;
  }

  /**
   * Resolves when the signed-out screen stands. Whoever only changes to another company stays signed
   * in at the identity provider of this one. Everybody finds what he had written when he comes back,
   * unless he was asked and does not want it any more.
   */
  async signOut({ keepsCompanyAccount = false, dropsWritten = false } = {}): Promise<void> {
    if (this.pendingSignOut) return this.pendingSignOut.promise;
    if (dropsWritten && this.userId) dropWritten(this.userId);
    else if (!isSignInOver()) this.leaveWritten(leaveBehind);
    if (this.beforeSignOut && this.signedIn()) {
      let complete = () => {};
      const promise = new Promise<void>((resolve) => (complete = resolve));
      this.pendingSignOut = { promise, complete };
      await this.prepareSignOut(this.beforeSignOut);
    }
    await this.endSignIn(keepsCompanyAccount);
    await this.pendingSignOut?.promise;
  }

  /** The signed-out screen stands: a sign-out that is waiting for it is over. */
  userSignOutCompleted(): void {
    this.pendingSignOut?.complete();
    this.pendingSignOut = undefined;
  }

  async redirectToStartScreen(): Promise<void> {
    await appRouter.push("/");
  }

  /** Shows the app as somebody without roles sees it, or ends that. Answers whether it does now. */
  simulateNormalRole(): boolean {
    this.simulatesNormalRole = !this.simulatesNormalRole;
    const token = this.getToken();
    this.takeRoles((token && readClaims(token).roles) || []);
    return this.simulatesNormalRole;
  }

  /** All windows of a browser share one storage, and so one sign-in. */
  private followOtherWindow({ key, newValue }: StorageEvent): void {
    if (key !== LOCAL_PREFIX + signInToken.name) return;
    if (!newValue && !this.signedIn()) return;
    if (!newValue || !this.signedIn() || isSignInOver()) {
      this.beginAnew();
      return;
    }
    const token: string = JSON.parse(newValue);
    // Not stored again: two windows would answer each other for ever.
    withoutNoting(() => (signInToken.value = token));
    this.readToken(token);
  }

  /**
   * Another window may have ended this sign-in, or begun the next one, before this one heard of it. What
   * is stored is no longer this person's: none of it is touched. Answers whether that is so.
   */
  private beginsAnew(): boolean {
    const isOver = this.signedIn() && isSignInOver();
    if (isOver) this.beginAnew();
    return isOver;
  }

  /** What this window shows and remembers belongs to a sign-in that is over. */
  private beginAnew(): void {
    this.leaveWritten(addToLeftBehind);
    // The local storage, which has it already, holds no files.
    finishBeforeReload(vlStorage.flush());
    if (this.signedIn()) {
      // Nothing that is open may ask whether it can be left.
      appEvents.emit("user:sign-out");
      history.replaceState(null, "", "#/");
    } else {
      // The address may name another company than the one that the next person is signed in to.
      history.replaceState(null, "", location.hash.split("?")[0] || "#/");
    }
    void reloadUnasked();
  }

  private leaveWritten(leave: (userId: string) => void): void {
    appEvents.emit("storage:last-chance");
    if (this.userId) leave(this.userId);
  }

  private may(code: PermissionCode, id: string): boolean {
    return this.permissions.has(`${code}#${id}`);
  }

  private async prepareSignOut(work: () => Promise<unknown>): Promise<void> {
    try {
      await work();
    } catch (error) {
      vlRemoteLogger.error("UserService: Error preparing the sign-out", error);
    }
  }

  private readToken(token: string): void {
    let claims;
    try {
      claims = readClaims(token);
    } catch (error) {
      vlRemoteLogger.error("UserService: Cannot decode token", error);
      void this.endSignIn();
      throw new Error("UserService: Cannot decode token", { cause: error });
    }
    const isFirst = this.userId === undefined;
    if (isFirst) {
      if (!claims.id) vlRemoteLogger.error("UserService: User ID in token is not set!");
      this.userId = claims.id;
      this.alias = claims.alias;
      errorReports.setUser(claims.id);
    }
    this.takeRoles(claims.roles ?? []);
    this.takePermissions(new Set(claims.permissions));
  }

  private takeRoles(roles: string[]): void {
    this.isAdmin = !this.simulatesNormalRole && roles.includes("ADMIN");
    this.isSuperior = !this.simulatesNormalRole && roles.includes("SUPERIOR");
  }

  private takePermissions(permissions: Set<string>): void {
    const changed = changedFamilies(this.permissions, permissions);
    this.permissions = permissions;
    for (const family of changed) appEvents.emit(`usertoken:${family}-have-changed`);
  }

  private async endSignIn(keepsCompanyAccount = false): Promise<void> {
    if (this.beginsAnew()) return;
    const endsCompanyAccount = this.isOutboundAuthenticationUser && !keepsCompanyAccount;
    this.forgetIdentity();
    appEvents.emit("user:sign-out");
    signInToken.value = undefined;
    vlStorage.forgetSignIn();
    // The browser may be closed at once.
    await vlStorage.flush();
    if (endsCompanyAccount) appEvents.emit("outbound-authentication-user:sign-out");
    else await this.redirectToStartScreen();
  }

  private forgetIdentity(): void {
    if (this.userId) errorReports.setUser(`was_previously_${this.userId}`);
    this.signInNumber++;
    this.userId = undefined;
    this.alias = undefined;
    this.isAdmin = false;
    this.isSuperior = false;
    this.permissions = new Set();
    this.isOutboundAuthenticationUser = false;
    pageTitle.setBadgeCount(0);
  }
}
