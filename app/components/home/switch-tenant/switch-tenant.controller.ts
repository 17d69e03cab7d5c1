/*
 * Looks up another company on the server and hands over to the switching service once a usable
 * record has come back. A stored key and a typed name go the same way through one private method,
 * which guards against parallel searches and sorts failures into unknown companies and other
 * errors. Its answer tells the key path whether the stored token should be forgotten.
 */
import { sortedByName } from "@/base/language/sort-names";
import { t } from "@/base/language/texts";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { TenantDataService } from "@/base/tenant/tenant-data.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import {
  SwitchTenantService,
  type TenantTokenRecord,
} from "@/common/sign-in/switch-tenant.service";
import { inject } from "@/registry";
import { Field, required } from "@/ui/forms/field";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/** Lets a member of several companies go on in another one. */
export class SwitchTenantController extends DialogController {
  private readonly data = inject(TenantDataService);
  private readonly switching = inject(SwitchTenantService);
  private readonly serverErrors = inject(ServerErrorService);
  private readonly current = inject(TenantConfigurationService).getTenantProperties();
  /**
   * Collected once when the dialog is created; the list of other companies is filtered from it at
   * each read.
   */
  private readonly tokens = this.switching.collectTokens();

  readonly enteredTenantName = new Field<string>("", { rules: { required } });
  isSearching = false;

  getCurrentTenantName(): string | undefined {
    return this.current.tenantName;
  }

  get otherTenants(): TenantTokenRecord[] {
    // The current company is left out by its key, not by its name, so another company of the same
    // name stays in the list.
    const others = this.tokens.filter(({ tenantKey }) => tenantKey !== this.current.tenantKey);
    return sortedByName(others, ({ tenantName }) => tenantName);
  }

  async switchTenantWithKey({ tenantKey, tenantName }: TenantTokenRecord): Promise<void> {
    const search = () => this.data.getTenantPropertiesFromServerViaTenantKey(tenantKey);
    // Only the answer "unknown" costs the stored token. Success, a reported error and a search
    // already under way all give undefined and leave it alone.
    if ((await this.switchTo(tenantName, search)) === "unknown") this.switching.forget(tenantKey);
  }

  async switchTenantWithName(): Promise<void> {
    if (!this.enteredTenantName.check()) return;
    // Read once, so the request and a later message speak of the same name even if somebody types
    // on meanwhile.
    const name = this.enteredTenantName.value;
    await this.switchTo(name, () => this.data.getTenantPropertiesFromServerViaTenantName(name));
  }

  /** Nobody is signed out before it is known that there is somewhere to go. */
  private async switchTo(
    name: string,
    search: () => Promise<TenantProperties>,
  ): Promise<"unknown" | void> {
    // A second tap during a search does nothing. The flag is set before the first await, so no
    // other call can slip in between.
    if (this.isSearching) return;
    this.isSearching = true;
    try {
      const company = await search();
      // An answer without a key is treated as a failure and lands in the catch below, before the
      // dialog closes or the switch starts.
      if (!company?.tenantKey) throw new Error("The answer is no tenant record");
      this.closeModal();
      void this.switching.switchTo(company);
    } catch (error) {
      // Not found is an ordinary answer and gets its own message with the name; everything else is
      // reported as an error and ends with undefined.
      if (!this.serverErrors.notFound(error)) {
        this.serverErrors.report(error, "SwitchTenantController: Error getting tenant properties");
        return;
      }
      void inject(NotificationFactory).error(
        t("switch-tenant.popup.body.tenant_does_not_exist"),
        t("switch-tenant.popup.title.tenant_does_not_exist", { company_name: name }),
      );
      return "unknown";
    } finally {
      // Runs after the early returns of the catch as well, so the person can try again after any
      // failure.
      this.isSearching = false;
    }
  }
}
