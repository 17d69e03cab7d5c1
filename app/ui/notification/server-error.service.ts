import { appEvents } from "@/base/events/app-events";
import { t, type TextKey } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { isOfMissingModule } from "@/base/requests/error.hook";
import { NO_ANSWER, RequestFailure, TIMED_OUT } from "@/base/requests/http-client";
import { SignInEnded } from "@/base/session/sign-in-ended";
import { afterSignOut } from "@/base/session/sign-out";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { inject } from "@/registry";
import { AlreadyTold } from "./already-told";
import { sayServiceOffline } from "./no-answer";
import { NotificationFactory } from "./notification.factory";

/** Gateways answer the last two where they lose what is behind them. */
const UNANSWERED = [TIMED_OUT, NO_ANSWER, 502, 504];

type Words = [body: TextKey, title: TextKey];

/** Asked first whenever a request has failed: whoever gets true need not say anything more. */
export class ServerErrorService {
  private readonly notifications = inject(NotificationFactory);

  constructor() {
    appEvents.on("error:forbidden", ({ endsSignIn, config }) => {
      // Of all that is loaded, only the person's own record does so.
      if (endsSignIn) this.sayWhySignedOut(config.method === "GET" ? "account_off" : "status_403");
    });
  }

  /** Whether the failure is dealt with, by a message of this service or elsewhere. */
  handleError(error: unknown, silent = false): boolean {
    if (error instanceof SignInEnded || error instanceof AlreadyTold) return true;
    if (!(error instanceof RequestFailure)) return false;
    if (error.isOutdated || [401, 521].includes(error.status)) return true;
    if (error.status === 403) return this.forbidden(error, silent);
    if (this.isOffline(error.status)) {
      if (!silent) void this.notifications.offline();
      return true;
    }
    if (error.status === TIMED_OUT && silent) return true;
    if (error.status === 412) return this.tooManyUsers(error, silent);
    if (error.status === 503) return this.unavailable(error, silent);
    if (isOfMissingModule(error) && !silent) return this.leaveModule();
    // Nobody knows what has become of the request: no screen is to say that nothing was saved.
    if (silent || !UNANSWERED.includes(error.status)) return false;
    void sayServiceOffline();
    return true;
  }

  /** Says what went wrong where the screen that asked has no words of its own for it. */
  report(error: unknown, textOfFailure: string): void {
    if (!this.handleError(error)) this.sayUnexpected(textOfFailure, error);
  }

  /** Hands on what a load answers. Who asked shows a failure; here it gets into the log, where it belongs. */
  async logged<T>(textOfFailure: string, answer: Promise<T>): Promise<T> {
    try {
      return await answer;
    } catch (error) {
      if (!this.handleError(error, true)) vlRemoteLogger.error(textOfFailure, error);
      throw error;
    }
  }

  /**
   * Hands on the answer to what somebody wants to change. A failure is told here, with words of the
   * screen where it has some. Where there is nothing to change any more, trying again would not help.
   */
  async told<T>(
    textOfFailure: string,
    answer: Promise<T>,
    words: Words | [] = [],
    wordsWhereGone: Words | [] = [],
  ): Promise<T> {
    try {
      return await answer;
    } catch (error) {
      this.notifications.hide();
      const isHandled = this.handleError(error);
      if (isHandled) throw error;
      const [body, title] = this.notFound(error) ? wordsWhereGone : words;
      if (!body || !title) this.sayUnexpected(textOfFailure, error);
      else {
        vlRemoteLogger.error(textOfFailure, error);
        void this.notifications.error(t(body), t(title));
      }
      throw error;
    }
  }

  /** To whoever is just being signed out, on the screen that comes then. */
  sayWhySignedOut(reason: "status_403" | "account_off"): void {
    const stop = afterSignOut(() => {
      stop();
      void this.notifications.error(
        t(`common.servererror.notification.body.${reason}`),
        t(`common.servererror.notification.title.${reason}`),
      );
    });
  }

  requestTimeout = (error: unknown) => this.getStatusCode(error) === TIMED_OUT;
  probablyOffline = (error: unknown) => this.getStatusCode(error) === NO_ANSWER;
  badRequest = (error: unknown) => this.getStatusCode(error) === 400;
  unauthorized = (error: unknown) => this.getStatusCode(error) === 401;
  notFound = (error: unknown) => this.getStatusCode(error) === 404;
  conflict = (error: unknown) => this.getStatusCode(error) === 409;

  getStatusCode(error: unknown): number | undefined {
    return error instanceof RequestFailure ? error.status : undefined;
  }

  /** Whether the back end has given this value as a reason. */
  isViolated(error: unknown, key: string, value: unknown): boolean {
    const detail = this.getDetailValue(error, key);
    return Boolean(detail) && detail === value;
  }

  getDetailValue<T>(error: unknown, key: string): T | undefined {
    if (!(error instanceof RequestFailure)) return undefined;
    const body = error.data as { status?: { details?: Record<string, T> } } | undefined;
    return body?.status?.details?.[key];
  }

  private sayUnexpected(textOfFailure: string, error: unknown): void {
    vlRemoteLogger.error(textOfFailure, error);
    if (this.notFound(error)) void this.notifications.gone();
    else void this.notifications.unexpectedError();
  }

  /** Somebody has begun something that the company does not have any more. */
  private leaveModule(): true {
    appEvents.emit("close-all-modals");
    appEvents.emit("close-all-popups");
    appEvents.emit("navigate-request:home");
    void this.notifications.error(
      t("common.servererror.notification.body.module_off"),
      t("common.servererror.notification.title.module_off"),
    );
    return true;
  }

  private isOffline(status: number): boolean {
    return (status === NO_ANSWER || status === TIMED_OUT) && !inject(VlUpdateService).isOnline();
  }

  /** Whom a refusal signs out hears another reason. */
  private forbidden({ endsSignIn }: RequestFailure, silent: boolean): true {
    if (!silent && !endsSignIn) {
      void this.notifications.error(
        t("navigation.notification.error.body.no_access_to_this_entry"),
        t("navigation.notification.error.title.no_access_to_this_entry"),
      );
    }
    return true;
  }

  private tooManyUsers(error: RequestFailure, silent: boolean): true {
    vlRemoteLogger.error("ServerErrorService: Too many users", error);
    const { maxUser } = inject(TenantConfigurationService).getTenantProperties();
    if (!silent) {
      void this.notifications.error(
        t("common.servererror.notification.body.max_number_of_users_exceeded", { maxUser }),
        t("common.servererror.notification.title.max_number_of_users_exceeded"),
      );
    }
    return true;
  }

  private unavailable(error: RequestFailure, silent: boolean): true {
    vlRemoteLogger.error("ServerErrorService: The service is not available", error);
    if (!silent) {
      void this.notifications.error(
        t("common.servererror.notification.body.status_503"),
        t("common.servererror.notification.title.status_503"),
      );
    }
    return true;
  }
}
