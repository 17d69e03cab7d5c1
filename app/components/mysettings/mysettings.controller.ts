import { DialogController } from "@/common/modal/dialog";
import { untilClosed } from "@/common/modal/until-closed";
import { UserService } from "@/common/sign-in/user.service";
import { CacheService } from "@/common/storage/cache.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";

/** Gathers what people set for themselves. Each setting has a dialog of its own. */
export class MySettingsController extends DialogController {
  private readonly modals = inject(VlModalService);

  showAppearanceSettingsModal(): void {
    const modalId = "modal-appearance-settings";
    this.open("appearance", this.modals.showAppearanceSettings({ modalId }));
  }

  showChooseLanguageModal(): void {
    const modalId = "modal-chooselanguage";
    this.open("choose language", this.modals.showChooseLanguage({ modalId }));
  }

  showAccessibilitySettingsModal(): void {
    const modalId = "modal-accessibility-settings";
    this.open("accessibility", this.modals.showAccessibilitySettings({ modalId }));
  }

  showScreenLockModal(): void {
    this.open("screen lock", this.modals.showScreenLock({ modalId: "modal-screen-lock" }));
  }

  deleteYourAccount(): void {
    void inject(UserCacheService).deactivateUser(inject(UserService).getUserId()!);
  }

  /** Who could not get everything anew finds the way to try again where it was. */
  async clearCache(): Promise<void> {
    if (await inject(CacheService).clearCache()) this.closeModal();
  }

  private open(name: string, dialog: Promise<unknown>): void {
    void untilClosed(dialog, `MySettingsController: Close ${name} modal with error`);
  }
}
