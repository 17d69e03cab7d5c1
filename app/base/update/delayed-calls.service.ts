import { ActiveItems } from "@/base/router/active-items";
import { UserService } from "@/base/session/user.service";
import { untilUntouched } from "@/base/utils/until-untouched";
import { wait } from "@/base/utils/wait";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { VlTaskPoolService } from "./vl-task-pool.service";

type Work = () => Promise<unknown>;

type DelayedCallResult =
  | "success"
  | "user is not signed in, callback not called"
  | "tenant key is not set, callback not called"
  | "group changed, callback not called";

interface Conditions {
  needsSignIn: boolean;
  groupId?: string;
}

/** In milliseconds: background work waits for a pause of the person, but not for ever. */
const PAUSE = 500;
const LONGEST_WAIT = 10_000;
/** Between works that were due at the same moment: all their answers at once would stop who scrolls. */
const APART = 200;

/** Work that can wait, and that is dropped when the world has changed meanwhile. */
export class DelayedCallsService {
  private readonly user = inject(UserService);
  private readonly activeItems = inject(ActiveItems);
  private latestStart = -APART;

  /**
   * Runs background work after a wait, in the task pool. Answers what came of it and never fails:
   * whoever needs the outcome of the work takes it there.
   */
  callWithDelayAndLowPrio(key: string, delayMs: number, work: Work): Promise<DelayedCallResult> {
    return this.run(key, delayMs, work, { needsSignIn: true });
  }

  callWithDelayAndLowPrioWithoutSignInCheck(
    key: string,
    delayMs: number,
    work: Work,
  ): Promise<DelayedCallResult> {
    return this.run(key, delayMs, work, { needsSignIn: false });
  }

  /** As `callWithDelayAndLowPrio`, unless another group is active by then. */
  callWithDelayAndLowPrioGroupSpecific(
    key: string,
    groupId: string,
    delayMs: number,
    work: Work,
    skipSignInCheck = false,
  ): Promise<DelayedCallResult> {
    return this.run(key, delayMs, work, { needsSignIn: !skipSignInCheck, groupId });
  }

  /** Calls after a wait if the same person is still signed in. */
  callWithDelay(delayMs: number, work: () => void): void {
    this.callLater(delayMs, work);
  }

  callWithDelayGroupSpecific(groupId: string, delayMs: number, work: () => void): void {
    this.callLater(delayMs, work, groupId);
  }

  private async run(
    key: string,
    delayMs: number,
    work: Work,
    { needsSignIn, groupId }: Conditions,
  ): Promise<DelayedCallResult> {
    const isSignedIn = this.sameSignIn();
    const isSignInMissing = () => needsSignIn && !isSignedIn();

    if (isSignInMissing()) return "user is not signed in, callback not called";
    if (BASE_CONFIG.settings.serverTenantKey === null) {
      return "tenant key is not set, callback not called";
    }
    await wait(delayMs);
    await untilUntouched(PAUSE, LONGEST_WAIT);
    await this.untilNextTurn();
    if (isSignInMissing()) return "user is not signed in, callback not called";
    if (!this.isStillActive(groupId)) return "group changed, callback not called";

    const pool = inject(VlTaskPoolService);
    const task = needsSignIn
      ? pool.runWithLowPrio(key, work)
      : pool.runWithLowPrioWithoutSignInCheck(key, work);
    await task.catch(() => undefined);
    return "success";
  }

  private async untilNextTurn(): Promise<void> {
    const now = performance.now();
    this.latestStart = Math.max(now, this.latestStart + APART);
    if (this.latestStart > now) await wait(this.latestStart - now);
  }

  private callLater(delayMs: number, work: () => void, groupId?: string): void {
    const isSignedIn = this.sameSignIn();
    if (!isSignedIn()) return;
    setTimeout(() => {
      if (isSignedIn() && this.isStillActive(groupId)) work();
    }, delayMs);
  }

  /** Whether who is signed in now still is when that is asked: the next person gets no former work. */
  private sameSignIn(): () => boolean {
    const { signInNumber } = this.user;
    return () => this.user.signedIn() && this.user.signInNumber === signInNumber;
  }

  private isStillActive(groupId?: string): boolean {
    return groupId === undefined || groupId === this.activeItems.groupId;
  }
}
