import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { EditedSettings } from "@/common/administration/edited-settings";
import { saveCompany } from "@/common/administration/save-settings";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { askBeforeLeaving } from "@/ui/navigation/ask-before-leaving";
import { SETTINGS } from "./settings";

/** What holds for the whole app of the company. */
export class AppConfigurationController extends Controller {
  private readonly company = inject(TenantConfigurationService);
  readonly edited = new EditedSettings(this.company.getTenantProperties(), SETTINGS);

  constructor() {
    super();
    askBeforeLeaving(this.edited);
    this.untilEnd(
      this.company.getAndNotifyTenantProperties((present) => this.edited.follow(present)),
    );
  }

  async save(): Promise<void> {
    if (this.edited.check()) await saveCompany(this.edited);
  }
}
