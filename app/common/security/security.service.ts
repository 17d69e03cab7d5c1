import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { afterSignOut } from "@/base/session/sign-out";
import { UserService } from "@/base/session/user.service";
import { VlLocalSettings } from "@/base/storage/vl-local-settings";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { wait } from "@/base/utils/wait";
import { Config } from "@/config";
import { type BiometricKind, deviceBiometrics } from "@/device/biometrics";
import { isPlatformReady } from "@/device/platform-ready";
import { Live } from "@/live";
import { inject } from "@/registry";
import { type BeginWithPress, PasswordQuestion } from "./password-question";

/** How long somebody counts as recognized, for whatever asks only strangers. */
const RECENT = 600_000;
/** The longest time after which the app locks, in seconds. */
const LONGEST_DURATION = 14_400;
/** By then the phone has taken its own view away, and said that the app is back. */
const RETURN_TIME = 1000;

/**
 * Keeps the app to its owner. On phones it locks when it was left for longer than the person and the
 * company want; everywhere single actions can ask who is there.
 */
export class SecurityService extends Live {
  private readonly settings = inject(VlLocalSettings);
  private readonly tenant = inject(TenantConfigurationService);
  private readonly user = inject(UserService);
  private readonly password = new PasswordQuestion();

  /** Whether the content of the app is hidden. */
  isCovered = false;
  /** Whether the app asks who is there until it knows. */
  private isLocked = false;
  private question?: Promise<boolean>;
  private recognizedAt = -Infinity;
  /** Something of the phone's own lies over the app, which pauses it on Android. */
  private outside?: { endsOnReturn: boolean };
  private endOfOutside?: ReturnType<typeof setTimeout>;

  constructor() {
    super();
    afterSignOut(() => this.forgetOwner());
    if (Config.IsBuildTargetBrowser) return;
    document.addEventListener("pause", () => this.left());
    document.addEventListener("resume", () => this.cameBack());
    appEvents.on("external-view:opened", () => this.setAndroidExternalPluginActive(true));
    appEvents.on("external-view:closed", () => this.setAndroidExternalPluginActive(false));
    this.isCovered = this.isCheckDue();
    inject(VlUpdateService).onStartup(() => void this.checkBiometric());
  }

  /** Shows the app or, when it was left for too long, asks who is there. */
  async checkBiometric(): Promise<void> {
    if (this.isLocked) return;
    this.isCovered = this.isCheckDue();
    if (!this.isCovered) return;
    this.isLocked = true;
    // Whatever asked for it must ask again.
    this.password.close();
    while (this.isLocked) if (await this.isOwnerThere()) this.recognized();
  }

  /** Runs an action for the owner only. In the browser, whoever was recognized lately can be let through. */
  async secureAppFunction(
    action: () => void,
    allowsRecentUnlock = false,
    begin?: BeginWithPress,
  ): Promise<void> {
    const isRecent = Date.now() - this.recognizedAt < RECENT;
    const isFree = Config.IsBuildTargetBrowser && allowsRecentUnlock && isRecent;
    if (this.user.signedIn() && !isFree) {
      if (!(await this.isOwnerThere(begin))) return;
      this.recognized();
    }
    action();
  }

  /**
   * Whoever opens something of the phone that pauses the app says so, before and after: coming back
   * from the camera is no return to the app. `endsOnReturn` is for what does not tell when it closes.
   */
  setAndroidExternalPluginActive(isActive: boolean, endsOnReturn = false): void {
    if (!Config.OS.isAndroid) return;
    clearTimeout(this.endOfOutside);
    if (isActive) this.outside = { endsOnReturn };
    else this.endOfOutside = setTimeout(() => (this.outside = undefined), RETURN_TIME);
  }

  /** By what the phone knows its owner; nothing where that is not set up. */
  async getActiveBiometricVariant(): Promise<BiometricKind | undefined> {
    try {
      return await deviceBiometrics.getKind();
    } catch (error) {
      vlRemoteLogger.error("SecurityService: Error asking for the kind of check", error);
      return undefined;
    }
  }

  /** The longest time in seconds after which the company's app locks. */
  getLockAtLeastAfter({ biometricLock }: TenantProperties): number {
    return biometricLock?.mandatoryAfter ?? LONGEST_DURATION;
  }

  /** As the company insists, else as the person wants, else as the company proposes. */
  isLockOn(): boolean {
    const { biometricLock } = this.tenant.getTenantProperties();
    if (biometricLock?.mandatoryEnabled) return true;
    return this.settings.getScreenLockEnabled() ?? Boolean(biometricLock);
  }

  /** Whether the code of the phone is as good as its owner's face. */
  allowsDeviceCode(): boolean {
    return this.tenant.getTenantProperties().biometricLock?.backupWithCodeEnabled ?? true;
  }

  private isCheckDue(): boolean {
    if (!this.user.signedIn() || !this.isLockOn()) return false;
    const longest = this.getLockAtLeastAfter(this.tenant.getTenantProperties());
    const allowed = 1000 * Math.min(this.settings.getScreenLockDuration() ?? 0, longest);
    const gone = Date.now() - (this.settings.getScreenLockLastCheckTimestamp() ?? 0);
    // A clock that was set back proves nothing.
    return gone < 0 || gone >= Math.max(allowed, this.outside ? RECENT : 0);
  }

  /** Only an open app starts the time anew: otherwise leaving a locked one and coming back would open it. */
  private left(): void {
    if (this.isCovered || !this.user.signedIn()) return;
    this.settings.setScreenLockLastCheckTimestamp(Date.now());
    this.isCovered = this.isLockOn() && !this.outside;
  }

  private cameBack(): void {
    // The phone may know its owner at a glance, who then need not type.
    if (this.isLocked) this.password.close();
    else void this.checkBiometric();
    if (this.outside?.endsOnReturn) this.setAndroidExternalPluginActive(false);
  }

  private recognized(): void {
    this.recognizedAt = Date.now();
    this.settings.setScreenLockLastCheckTimestamp(this.recognizedAt);
    this.isLocked = false;
    this.isCovered = false;
  }

  /** Nobody's content is left to protect. */
  private forgetOwner(): void {
    this.recognizedAt = -Infinity;
    this.isLocked = false;
    this.isCovered = false;
    this.password.close();
  }

  /** Asks once, also when several want to know. */
  private isOwnerThere(begin?: BeginWithPress): Promise<boolean> {
    this.question ??= this.ask(begin).finally(() => (this.question = undefined));
    return this.question;
  }

  private async ask(begin?: BeginWithPress): Promise<boolean> {
    if (!Config.IsBuildTargetBrowser) {
      if (await this.doesPhoneKnowOwner()) return true;
      await wait(RETURN_TIME);
    }
    return this.password.isAnswered(begin);
  }

  private async doesPhoneKnowOwner(): Promise<boolean> {
    if (!(await isPlatformReady())) return false;
    this.setAndroidExternalPluginActive(true);
    try {
      return await deviceBiometrics.check({
        reason: t("security.label.authenticate_to_open_the_app"),
        cancelText: t("common.button.cancel"),
        codeText: deviceCodeText(),
        allowsDeviceCode: this.allowsDeviceCode(),
      });
    } catch (error) {
      vlRemoteLogger.error("SecurityService: Error asking the phone for its owner", error);
      return false;
    } finally {
      this.setAndroidExternalPluginActive(false);
    }
  }
}

function deviceCodeText(): string {
  if (!Config.OS.isIOS) return t("security.label.enter_code_android");
  return Config.OS.isTablet
    ? t("security.label.enter_code_ios_tablet")
    : t("security.label.enter_code_ios_phone");
}
