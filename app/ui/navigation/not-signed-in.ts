import { t } from "@/base/language/texts";
import { appRouter } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { untilDrawn } from "@/base/utils/until-drawn";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";

/** After that, somebody else may sit there. */
const MEANT_FOR = 10 * 60_000;

let forgetFormer = () => {};
let message: Promise<void> | undefined;

/**
 * For everything that only somebody signed in can open: as soon as he is, it opens over his first page.
 * Answers, when the message was read, whether he has asked for nothing else since.
 */
export async function sayNotSignedIn(open: () => unknown): Promise<boolean> {
  const company = BASE_CONFIG.settings.serverTenantKey;
  const since = Date.now();
  forgetFormer();
  const forget = appRouter.afterEach((_to, _from, failure) => {
    if (failure || !inject(UserService).signedIn()) return;
    forget();
    const isSameCompany = BASE_CONFIG.settings.serverTenantKey === company;
    if (isSameCompany && Date.now() - since < MEANT_FOR) void untilDrawn().then(open);
  });
  forgetFormer = forget;
  message ??= showMessage();
  await message;
  return forget === forgetFormer;
}

async function showMessage(): Promise<void> {
  await inject(NotificationFactory).error(
    t("navigation.notification.error.body.not_signed_in"),
    t("navigation.notification.error.title.not_signed_in"),
  );
  message = undefined;
}
