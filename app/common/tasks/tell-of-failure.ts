/*
 * Waits for a request that is already under way and passes on its value or its error; a failure is
 * logged and shown in between, unless ServerErrorService has dealt with it.
 */
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/** Hands on what the task service answers. Whoever is still there is told of a failure. */
export async function tellOfFailure<T>(
  doing: string,
  answer: Promise<T>,
  say = () => inject(NotificationFactory).unexpectedError(),
): Promise<T> {
  // Read before the wait. If the number differs afterwards, the sign-in has changed and the
  // failure is neither logged nor shown.
  const { signInNumber } = inject(UserService);
  try {
    return await answer;
  } catch (error) {
    const isGone = signInNumber !== inject(UserService).signInNumber;
    if (!isGone && !inject(ServerErrorService).handleError(error)) {
      vlRemoteLogger.error(`TasksCacheService: Error ${doing}`, error);
      void say();
    }
    // Thrown on in every case, so the caller still has to catch it and must not take silence for
    // success.
    throw error;
  }
}

export function sayNotSaved(): Promise<void> {
  return inject(NotificationFactory).error(
    t("tasks.notification.body.error_saving_task"),
    t("tasks.notification.title.error_saving_task"),
  );
}
