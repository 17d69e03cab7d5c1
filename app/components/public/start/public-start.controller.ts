import { appRouter } from "@/base/router/app-router";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { RegistrationService } from "@/common/registration/registration.service";
import { StartService } from "@/common/start/start.service";
import { BASE_CONFIG } from "@/config";
import { Controller } from "@/controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { VlOpenUrlService } from "@/ui/links/vl-open-url.service";

/** The first screen of most visitors. */
export class PublicStartController extends Controller {
  private readonly tenant = inject(TenantConfigurationService);

  /** What visitors can do, if the company wants that. */
  readonly hasActions = BASE_CONFIG.switches.showActionsInPublicArea;

  constructor() {
    super();
    this.untilEnd(inject(VlUpdateService).afterStartup(() => this.needTenant()));
  }

  override beforeEnter(): void {
    inject(StartService).onAppStartLoggedOut();
  }

  get title(): string {
    return this.tenant.getTitle();
  }

  /** Where visitors can call the company. */
  get supportPhone(): string | undefined {
    return this.tenant.getTenantProperties().supportPhone;
  }

  callUs(): void {
    inject(VlOpenUrlService).callPhoneNumber(this.supportPhone ?? "");
  }

  signIn(): void {
    void inject(RegistrationService).handleSignIn();
  }

  async requestInvitation(): Promise<void> {
    await inject(VlModalService).showRequestCode();
  }

  private needTenant(): void {
    if (!BASE_CONFIG.settings.serverTenantKey) void appRouter.push({ name: "start" });
  }
}
