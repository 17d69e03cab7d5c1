import { t } from "@/base/language/texts";
import { CompanySettingsController } from "@/common/administration/company-settings.controller";
import { pickSquarePicture } from "@/common/files/pick-picture";
import { UploadService } from "@/common/files/upload.service";
import { ImageUrlService } from "@/common/images/image-url.service";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { EditedLook } from "./edited-look";
import { showExamplePost } from "./show-example-post";

/** How the app of the company looks. */
export class AppDesignController extends CompanySettingsController {
  readonly look = new EditedLook(this.edited);

  constructor() {
    super();
    this.untilEnd(() => this.look.end());
  }

  override save(): Promise<void> {
    this.look.leaveOutIncompleteBarColors();
    return super.save();
  }

  override cancel(): void {
    this.look.isGenerateColorsViaPrimaryColorActivated = false;
    super.cancel();
  }

  get hasOwnLogo(): boolean {
    const { iconURL } = this.tenant.getTenantProperties();
    return Boolean(iconURL) && !BASE_CONFIG.features.tenantKeyRequired;
  }

  protected override isValid(): boolean {
    return this.look.isComplete;
  }

  showExampleArticle(colorIndex: number): void {
    void showExamplePost(colorIndex, this.look.complete);
  }

  /** A logo is there for everybody at once, whatever else is being tried. */
  async uploadAppIconImage(): Promise<void> {
    const picture = await pickSquarePicture();
    if (!picture) return;
    const address = inject(ImageUrlService).tenantAppIconUpload();
    if (await inject(UploadService).uploadImage(address, picture)) {
      await this.tenant.refreshTenantProperties();
    }
  }

  async resetAppIconImage(): Promise<void> {
    const isSure = await inject(VlPopupService).confirm(
      t("appconfiguration.popup.title.reset_app_icon"),
      t("appconfiguration.popup.body.reset_app_icon"),
      t("common.button.yes"),
    );
    if (!isSure) return;
    const notifications = inject(NotificationFactory);
    notifications.showWithSpinner();
    await inject(ServerErrorService).told(
      "AppDesignController: Error resetting app icon",
      this.tenant.resetAppIconImage(),
    );
    notifications.success();
  }
}
