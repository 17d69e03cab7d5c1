/*
 * Offers manual checks of error reporting, the in-app browser frame, the normal role and repeated
 * requests. The requests share two counters: a call moves from left to running when it begins and
 * leaves running when it ends. Each run has its own AbortController, through which cancelling or
 * closing the dialog stops it.
 */
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { HttpClient } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { wait } from "@/base/utils/wait";
import { BASE_CONFIG, ENV } from "@/config";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";

/** For developers: tries requests, reports and roles on a device. No screen opens it. */
export class DevDebugScreenController extends DialogController {
  private readonly http = inject(HttpClient);
  private readonly notifications = inject(NotificationFactory);

  restUrlCallCount = "";
  restUrlCallDelayInMillis = "";
  restUrl = "";
  /** Calls that have not begun. */
  restUrlCallCountLeft = 0;
  restUrlCallCountRunning = 0;
  /**
   * Belongs to the latest run. The first one only makes cancelling possible before any run.
   */
  private test = new AbortController();

  get isCalling(): boolean {
    return this.restUrlCallCountLeft + this.restUrlCallCountRunning > 0;
  }

  createError(): never {
    throw new Error(`testError ${new Date().toString()}`);
  }

  logError(): void {
    vlRemoteLogger.error(`Test error log ${new Date().toString()}`);
  }

  openIframe(): void {
    void inject(VlModalService).showIframe({ href: BASE_CONFIG.settings.makerHomepageUrl });
  }

  simulateNormalRole(): void {
    const isOff = inject(UserService).simulateNormalRole();
    this.notifications.success(isOff ? "removed" : "restored");
  }

  /** With a delay one call after another, else all at once. */
  async callRestMethod(): Promise<void> {
    const test = (this.test = new AbortController());
    // Text that is empty or no number gives 0 or NaN, so the delay falls back to 0 and the count
    // to 1.
    const delay = Number(this.restUrlCallDelayInMillis) || 0;
    this.restUrlCallCountLeft = Number(this.restUrlCallCount) || 1;
    while (this.restUrlCallCountLeft > 0 && !test.signal.aborted) {
      // call lowers the count before its first await. With a count of 3 and no delay, the loop
      // therefore sees 3, 2, 1 and stops at 0. Lowering it after the await would keep this loop
      // from ending.
      const call = this.call(test.signal);
      if (!delay) continue;
      await call;
      // The signal does not cut the wait short; the loop condition looks at it afterwards.
      await wait(delay);
    }
  }

  cancelRestMethod(): void {
    // isCalling still stays true until the aborted request has settled and left the running count.
    this.restUrlCallCountLeft = 0;
    this.test.abort();
  }

  override end(): void {
    this.cancelRestMethod();
    super.end();
  }

  private async call(signal: AbortSignal): Promise<void> {
    this.restUrlCallCountLeft--;
    this.restUrlCallCountRunning++;
    try {
      await this.http.get(ENV.baseurl + (this.restUrl || "/service/group/v1/"), { signal });
      this.notifications.success();
    } catch {
      // An aborted request was ended on purpose, so it shows no error.
      if (!signal.aborted) void this.notifications.unexpectedError();
    } finally {
      this.restUrlCallCountRunning--;
    }
  }
}
