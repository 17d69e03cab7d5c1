/*
 * Runs the page on which a company changes the look of its app. The settings and the colours work
 * on one shared draft: `edited` holds it, `look` changes its colours and shows them in the running
 * app, and `save` sends it off once both agree that it is complete. The logo goes its own way,
 * straight to the server and without the draft.
 */
import { t } from "@/base/language/texts";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { EditedSettings } from "@/common/administration/edited-settings";
import { saveCompany, saveSettings } from "@/common/administration/save-settings";
import { pickSquarePicture } from "@/common/files/pick-picture";
import { UploadService } from "@/common/files/upload.service";
import { ImageUrlService } from "@/common/images/image-url.service";
import { BASE_CONFIG } from "@/config";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { askBeforeLeaving } from "@/ui/navigation/ask-before-leaving";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { looks, newAccounts, startPage } from "./design-settings";
import { EditedLook } from "./edited-look";
import { showExamplePost } from "./show-example-post";

/** How the app of the company looks. */
export class AppDesignController extends Controller {
  private readonly company = inject(TenantConfigurationService);
  /**
   * Fields are set up in the order they are written, so this has to stand after `company` and
   * before `look` and `kept`, which both take it.
   */
  readonly edited = new EditedSettings(this.company.getTenantProperties(), [
    {
      title: "appconfiguration.navbar.label.appconfiguration-design",
      settings: [...newAccounts, ...looks, ...startPage],
    },
  ]);
  readonly look = new EditedLook(this.edited);
  readonly kept = keepChanges("company/design", this.edited);

  constructor() {
    super();
    askBeforeLeaving(this.edited);
    // Ending the look as well takes back colours that were tried but not saved, which would
    // otherwise stay in the app after the page is gone.
    this.untilEnd(
      this.company.getAndNotifyTenantProperties((present) => this.edited.follow(present)),
      () => this.look.end(),
    );
  }

  get hasOwnLogo(): boolean {
    const { iconURL } = this.company.getTenantProperties();
    return Boolean(iconURL) && !BASE_CONFIG.features.tenantKeyRequired;
  }

  async save(): Promise<void> {
    // Has to come before the check. A bar colour left at "#42B" would make `isComplete` false and
    // block the save; here it is dropped, while a half-typed primary colour still blocks.
    this.look.leaveOutIncompleteBarColors();
    if (this.edited.check() && this.look.isComplete) await saveCompany(this.edited);
  }

  showExampleArticle(colorIndex: number): void {
    void showExamplePost(colorIndex, this.look.complete);
  }

  /** A logo is there for everybody at once, whatever else is being tried. */
  async uploadAppIconImage(): Promise<void> {
    const picture = await pickSquarePicture({ largestSide: 1024 });
    if (!picture) return;
    const address = inject(ImageUrlService).tenantAppIconUpload();
    if (await inject(UploadService).uploadImage(address, picture)) {
      // Only after a successful upload, so that the new logo reaches whoever follows the
      // properties.
      await this.company.refreshTenantProperties();
    }
  }

  async resetAppIconImage(): Promise<void> {
    const isSure = await inject(VlPopupService).confirm(
      t("appconfiguration.popup.title.reset_app_icon"),
      t("appconfiguration.popup.body.reset_app_icon"),
      t("common.button.yes"),
    );
    if (!isSure) return;
    await saveSettings(() => this.company.resetAppIconImage());
  }
}
