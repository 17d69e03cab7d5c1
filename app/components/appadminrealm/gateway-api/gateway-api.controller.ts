import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { EditedSettings } from "@/common/administration/edited-settings";
import { saveSettings } from "@/common/administration/save-settings";
import type { Setting } from "@/common/administration/setting";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { askBeforeLeaving } from "@/ui/navigation/ask-before-leaving";

const NO_PASSWORD = { gatewayPassword: "" };

export const PASSWORD: Setting<typeof NO_PASSWORD> = {
  label: "gateway-api.label.password",
  help: "gateway-api.helptext.password",
  field: "gatewayPassword",
  control: "text",
  type: "password",
  none: "",
  most: 100,
};

/** The way by which other systems reach the data of the company. Its password can only be set, never read. */
export class GatewayApiController extends Controller {
  private readonly company = inject(TenantConfigurationService);
  readonly edited = new EditedSettings(NO_PASSWORD, []);

  constructor() {
    super();
    askBeforeLeaving(this.edited);
  }

  get isIncluded(): boolean {
    return Boolean(this.company.getTenantProperties().gatewayEnabled);
  }

  /** The back end makes it with the first password. */
  get username(): string | undefined {
    return this.company.getTenantProperties().gatewayUsername;
  }

  async save(): Promise<void> {
    const send = () =>
      this.edited.save((settings) => this.company.saveTenantGatewayProperties(settings));
    if (await saveSettings(send)) this.edited.follow(NO_PASSWORD);
  }
}
