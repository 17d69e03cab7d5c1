import { watch } from "vue";
import { appRouter } from "@/base/router/app-router";
import { SplashScreenService } from "@/base/start/splash-screen.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { StartService } from "@/common/start/start.service";
import { BASE_CONFIG } from "@/config";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { atMost, Field, required } from "@/ui/forms/field";
import { Form } from "@/ui/forms/form";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/** The first screen of a build that serves many companies: the visitor says which one it is. */
export class StartController extends Controller {
  private readonly tenant = inject(TenantConfigurationService);
  private readonly start = inject(StartService);
  private readonly serverErrors = inject(ServerErrorService);

  readonly tenantName = new Field<string>("", {
    rules: { required, maxlength: atMost(64) },
  });
  readonly form = new Form(this.tenantName);
  /** The back end knows no company of the name that was sent. */
  isUnknown = false;

  constructor() {
    super();
    watch(
      () => this.tenant.getTenantProperties().tenantName,
      (name = "") => {
        if (!this.tenantName.wasChanged) this.tenantName.put(name);
      },
      { immediate: true },
    );
    // Without a company nothing else gives the status bar its colour.
    if (!this.tenant.getTenantProperties().tenantKey) {
      inject(SplashScreenService).androidStatusBarBackgroundColorSet();
    }
  }

  override beforeEnter(): void {
    this.start.onAppStartLoggedOut();
    if (!BASE_CONFIG.features.tenantKeyRequired) this.openLandingPage();
  }

  /** Opens the app of the company whose name was typed. */
  getTenantPropertiesFromServerViaTenantName(): Promise<void> {
    return this.form.send(async () => {
      this.isUnknown = false;
      try {
        await this.tenant.getTenantPropertiesFromServerViaTenantName(this.tenantName.value);
        if (!this.tenant.isTenantSuspended()) this.openLandingPage();
      } catch (error) {
        if (this.serverErrors.notFound(error)) this.isUnknown = true;
        else this.serverErrors.report(error, "StartController: An error occurred");
      }
    });
  }

  private openLandingPage(): void {
    const { tenantKey } = this.tenant.getTenantProperties();
    void appRouter.push({ name: "switch", query: { tenantKey } });
  }
}
