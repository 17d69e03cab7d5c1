import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { omit } from "@/base/utils/omit";
import { EditedSettings } from "@/common/administration/edited-settings";
import { saveCompany } from "@/common/administration/save-settings";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { askBeforeLeaving } from "@/ui/navigation/ask-before-leaving";
import { SETTINGS } from "./settings";

/** The profile fields have a page of their own. Compared at each letter, so many would slow it. */
const withoutFields = (company: TenantProperties): TenantProperties =>
  omit(company, "tenantConfigProfileFieldResponseList");

/** What holds for the whole app of the company. */
export class AppConfigurationController extends Controller {
  private readonly company = inject(TenantConfigurationService);
  readonly edited = new EditedSettings(withoutFields(this.company.getTenantProperties()), SETTINGS);
  readonly kept = keepChanges("company/settings", this.edited);

  constructor() {
    super();
    askBeforeLeaving(this.edited);
    this.untilEnd(
      this.company.getAndNotifyTenantProperties((present) =>
        this.edited.follow(withoutFields(present)),
      ),
    );
  }

  async save(): Promise<void> {
    if (this.edited.check()) await saveCompany(this.edited);
  }
}
