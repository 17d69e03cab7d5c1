/*
 * Runs work after a delay, provided that the sign-in and the active group still allow it. One path
 * waits, hands the work to the task pool and answers with what came of it; the other sets a plain
 * timer and reports nothing. Both ask the same user service and the same group function again once
 * the delay is over.
 */
import { UserService } from "@/base/session/user.service";
import { wait } from "@/base/utils/wait";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { VlTaskPoolService } from "./vl-task-pool.service";

export type Work = () => Promise<unknown>;

export type DelayedCallResult =
  | "success"
  | "user is not signed in, callback not called"
  | "tenant key is not set, callback not called"
  | "group changed, callback not called";

interface Conditions {
  needsSignIn: boolean;
  groupId?: string;
}

/** Work that can wait, and that is dropped when the world has changed meanwhile. */
export class DelayedCalls {
  private readonly user = inject(UserService);

  /**
   * A function, not a value, so that each check reads the group active at that moment.
   */
  constructor(private readonly activeGroupId: () => string | undefined) {}

  async run(
    key: string,
    delayMs: number,
    work: Work,
    { needsSignIn, groupId }: Conditions,
  ): Promise<DelayedCallResult> {
    const isSignInMissing = () => needsSignIn && !this.user.signedIn();

    if (isSignInMissing()) return "user is not signed in, callback not called";
    if (BASE_CONFIG.settings.serverTenantKey === null) {
      return "tenant key is not set, callback not called";
    }
    await wait(delayMs);
    if (isSignInMissing()) return "user is not signed in, callback not called";
    if (!this.isStillActive(groupId)) return "group changed, callback not called";

    const pool = inject(VlTaskPoolService);
    const task = needsSignIn
      ? pool.runWithLowPrio(key, work)
      : pool.runWithLowPrioWithoutSignInCheck(key, work);
    // A failure of the work ends here, so "success" means only that the pool has settled the task.
    // A task that the pool dropped at sign-out counts as well.
    await task.catch(() => undefined);
    return "success";
  }

  callLater(delayMs: number, work: () => void, groupId?: string): void {
    if (!this.user.signedIn()) return;
    setTimeout(() => {
      if (this.user.signedIn() && this.isStillActive(groupId)) work();
    }, delayMs);
  }

  private isStillActive(groupId?: string): boolean {
    return groupId === undefined || groupId === this.activeGroupId();
  }
}
