/*
 * Shows and changes whether the app locks, after how long, and what will unlock it. Switch and
 * duration are written straight to the local settings, so there is no step for saving. The
 * company's limit narrows the durations and lowers a longer stored one as soon as the dialog is
 * made.
 */
import { VlLocalSettings } from "@/base/storage/vl-local-settings";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { SecurityService } from "@/common/security/security.service";
import { Config } from "@/config";
import type { BiometricKind } from "@/device/biometrics";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";

/** After how many seconds the app may lock. */
const DURATIONS = [
  { seconds: 0, name: "immediately" },
  { seconds: 60, name: "after-1-minute" },
  { seconds: 900, name: "after-15-minute" },
  { seconds: 3600, name: "after-1-hour" },
  { seconds: 14_400, name: "after-4-hours" },
] as const;

/** What opens a locked app. */
type LockName =
  "face-id-lock" | "touch-id-lock" | "biometric-lock" | "device-code-lock" | "password-lock";

/** Lets people decide whether and when the app locks, as far as their company leaves it to them. */
export class ScreenLockController extends DialogController<object, "cancel"> {
  private readonly settings = inject(VlLocalSettings);
  private readonly security = inject(SecurityService);
  private readonly tenant = inject(TenantConfigurationService).getTenantProperties();
  /**
   * The upper limit in seconds. Needs security and tenant, so it has to stay below them.
   */
  private readonly longest = this.security.getLockAtLeastAfter(this.tenant);

  readonly isPredefined = Boolean(this.tenant.biometricLock?.mandatoryEnabled);
  /**
   * With a limit of 900 the choices are 0, 60 and 900.
   */
  readonly durations = DURATIONS.filter(({ seconds }) => seconds <= this.longest);
  /** Missing until the phone has answered. */
  lockName?: LockName;

  constructor(parameters: object, closeModal: (result?: "cancel") => void) {
    super(parameters, closeModal);
    // Lowers what is stored, not just what is shown: 3600 under a limit of 900 is written back as
    // 900. The fields used here are already set when the constructor body runs.
    if (this.duration > this.longest) this.duration = this.longest;
    void this.security
      .getActiveBiometricVariant()
      .then((kind) => (this.lockName = this.nameOf(kind)));
  }

  /**
   * Asks the security service, whereas the setter writes the local setting.
   */
  get isOn(): boolean {
    return this.security.isLockOn();
  }

  set isOn(isOn: boolean) {
    this.settings.setScreenLockEnabled(isOn);
  }

  get duration(): number {
    // Nothing stored counts as 0, which is "immediately".
    return this.settings.getScreenLockDuration() ?? 0;
  }

  set duration(seconds: number) {
    this.settings.setScreenLockDuration(seconds);
  }

  /**
   * Passes a result, so that whoever opened the dialog can tell cancelling from closing.
   */
  override async cancel(): Promise<void> {
    this.closeModal("cancel");
  }

  /**
   * The iOS names come before the general one. A face on another platform, or a kind other than
   * face and finger on iOS, ends up as "biometric-lock".
   */
  private nameOf(kind?: BiometricKind): LockName {
    if (!kind) return this.security.allowsDeviceCode() ? "device-code-lock" : "password-lock";
    if (Config.OS.isIOS && kind === "face") return "face-id-lock";
    if (Config.OS.isIOS && kind === "finger") return "touch-id-lock";
    return "biometric-lock";
  }
}
