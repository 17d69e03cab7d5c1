import { appEvents } from "@/base/events/app-events";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { ActiveItems } from "@/base/router/active-items";
import { UserService } from "@/base/session/user.service";
import { storedEntry } from "@/base/storage/stored-entry";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { wait } from "@/base/utils/wait";
import { type DeviceTokenRecord, UserDataService } from "@/common/users/user-data.service";
import { BASE_CONFIG, Config } from "@/config";
import { devicePush, type PushPayload } from "@/device/push";
import { inject } from "@/registry";
import { leaveDialogs } from "@/ui/modal/leave-dialogs";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/** In which form the back end has the token of this phone; missing when it has none. */
const uploadedVersion = storedEntry<string>("currentDeviceTokenVersion", { outlivesSignOut: true });

const NECESSARY_UPLOAD_DEVICETOKEN_VERSION = "1.1";
const RETRY_DELAY = 5000;

/** Phones only: has whoever is signed in notified on this phone, and passes the notifications on. */
export class PushNotificationService {
  private readonly user = inject(UserService);
  private readonly data = inject(UserDataService);

  constructor() {
    if (Config.IsBuildTargetBrowser) return;
    devicePush.onMessage((push) => {
      if (push.userHasClickedPushNotification) {
        // What else is open on the way there counts as read by nobody.
        const { groupId, channelId, formTemplateId } = push;
        inject(ActiveItems).switchingVerySoonToAnotherEntity =
          groupId ?? channelId ?? formTemplateId;
      } else if (Config.OS.isIOS && push.foreground === false) {
        // An iPhone wakes the app without a word. Nobody looks at what is open.
        inject(VlUpdateService).setPausedIfNotRecentlyResumed();
      }
      // A tap can start the app, and leads somewhere only when that is done.
      inject(VlUpdateService).afterStartup(() => this.passOn(push));
    });
    appEvents.on("push-notification:tasks-finished", ({ notId }) => {
      if (notId) attempt("finishing background work", devicePush.finish(notId));
    });
    if (BASE_CONFIG.switches.enablePublicArea && !this.user.signedIn()) {
      attempt("registering", devicePush.register());
    }
    const register = () => attempt("registering", this.register());
    appEvents.on("user:signin", register);
    if (this.user.signedIn()) register();
  }

  /** The number on the icon of the app. */
  setBadgeNumber(count: number): void {
    attempt("setting the badge", devicePush.setBadge(count));
  }

  private async register(): Promise<void> {
    const { signInNumber } = this.user;
    const registration = await devicePush.register();
    if (!registration || this.user.signInNumber !== signInNumber) return;
    const { deviceId, token: tokenId } = registration;
    this.user.doBeforeSignOut(async () => this.withdraw(deviceId));
    const type = Config.OS.isIOS ? "APN" : "GCM";
    const beta = BASE_CONFIG.settings.isPreviewBuild || undefined;
    await this.upload({ deviceId, tokenId, type, beta }, signInNumber);
  }

  /** Tries until it has worked, or until the sign-in has ended. */
  private async upload(record: DeviceTokenRecord, signInNumber: number): Promise<void> {
    for (let retry = 0; this.user.signInNumber === signInNumber; retry++) {
      try {
        await this.data.setUserDeviceToken(record);
        uploadedVersion.value = NECESSARY_UPLOAD_DEVICETOKEN_VERSION;
        return;
      } catch (error) {
        uploadedVersion.value = undefined;
        if (!inject(ServerErrorService).handleError(error, true)) {
          vlRemoteLogger.error(
            `PushNotificationService: Error storing device token, retry count: ${retry}`,
            error,
          );
        }
        await wait(RETRY_DELAY);
      }
    }
  }

  /** Nobody waits for the back end: the request has left with the token of the person who signs out. */
  private withdraw(deviceId: string): void {
    uploadedVersion.value = undefined;
    attempt("removing device token", this.data.removeUserDeviceToken(deviceId));
    attempt("unregistering", devicePush.unregister());
    this.setBadgeNumber(0);
  }

  private async passOn(push: PushPayload): Promise<void> {
    if (push.count !== undefined) this.setBadgeNumber(push.count);
    const isTapped = push.userHasClickedPushNotification;
    if (isTapped && !(await leaveDialogs())) {
      // Whoever stays reads on here.
      inject(ActiveItems).switchingVerySoonToAnotherEntity = undefined;
      return;
    }
    appEvents.emit(isTapped ? "push-notification:clicked" : "push-notification:new", push);
  }
}

/** The app goes on without notifications. */
function attempt(what: string, work: Promise<unknown>): void {
  work.catch((error) => vlRemoteLogger.error(`PushNotificationService: Error ${what}`, error));
}
