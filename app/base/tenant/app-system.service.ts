import { appEvents } from "@/base/events/app-events";
import type { TextKey } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { createInList } from "@/base/requests/create-once";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import { TenantConfigurationService } from "./tenant-configuration.service";
import { TenantDataService } from "./tenant-data.service";
import type {
  CustomFieldConfig,
  EditedProfileField,
  Protection,
  TenantProperties,
} from "./tenant-properties";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** The profile fields of the company have changed. */
    "tenant-properties:updated": void;
  }
}

/** Without a value, everybody may. */
export interface ProtectionOption {
  value?: Protection[number];
  description: TextKey;
}

type SuperiorSetting = Extract<keyof TenantProperties, `${string}SuperiorEnabled`>;

/** A profile field with its name in the language that was asked for. */
export interface NamedProfileField extends CustomFieldConfig {
  customFieldConfigDisplayName: string;
}

/** What the company lets whom do, and which fields the profiles of its people have. */
export class AppSystemService {
  private readonly tenant = inject(TenantConfigurationService);
  private readonly data = inject(TenantDataService);
  private readonly user = inject(UserService);
  private readonly language = inject(VlLanguageService);

  /** Whether the signed-in person may do it; `isSelf` says that it concerns nobody else. */
  isProtectedButAllowedForCurrentUser(protection: Protection = [], isSelf = false): boolean {
    const isAdmin = this.user.hasRoleAdmin();
    return (
      protection.length === 0 ||
      (protection.includes("ADMIN") && isAdmin) ||
      (protection.includes("SUPERIOR") && this.user.hasRoleAdminOrSuperior()) ||
      (protection.includes("ADMIN_AND_SELF") && (isAdmin || isSelf))
    );
  }

  /** Administrators always may; superiors, where their company has it so. */
  mayManage(setting: SuperiorSetting): boolean {
    const superiorsMay = this.tenant.getTenantProperties()[setting];
    return superiorsMay ? this.user.hasRoleAdminOrSuperior() : this.user.hasRoleAdmin();
  }

  /** Whether the company lists its people, and lets the person see the list. */
  maySeeUserDirectory(): boolean {
    const { userDirectoryEnabled, showUserDirectoryProtection } = this.tenant.getTenantProperties();
    return (
      Boolean(userDirectoryEnabled) &&
      this.isProtectedButAllowedForCurrentUser(showUserDirectoryProtection)
    );
  }

  /** Whether the signed-in person may bring new people into the app. */
  mayInvite(): boolean {
    const { inviteNotRegisteredUsersProtection } = this.tenant.getTenantProperties();
    return this.isProtectedButAllowedForCurrentUser(inviteNotRegisteredUsersProtection);
  }

  getPossibleProtectionValues(): ProtectionOption[] {
    return [
      { description: "common.label.all_users" },
      { value: "ADMIN", description: "common.label.protection.app-admin" },
      { value: "SUPERIOR", description: "common.label.protection.app-superior" },
    ];
  }

  getPossibleProtectionValuesForUserProfile(): ProtectionOption[] {
    return [
      ...this.getPossibleProtectionValues(),
      { value: "ADMIN_AND_SELF", description: "common.label.protection.app-admin-and-self" },
    ];
  }

  /** In their order; those that are switched off only on request. */
  getUserProfileCustomFields(includeDisabled = false, language?: string): NamedProfileField[] {
    return inOrder(this.fields)
      .filter(({ enabled }) => enabled || includeDisabled)
      .map((field) => ({
        ...field,
        customFieldConfigDisplayName:
          this.language.getLanguageContentViaContainer(field.names, language) ?? "",
      }));
  }

  async refreshUserProfileCustomFields(): Promise<CustomFieldConfig[]> {
    await this.tenant.refreshTenantProperties();
    return inOrder(this.fields);
  }

  async createUserProfileCustomField(field: EditedProfileField): Promise<CustomFieldConfig[]> {
    await createInList<CustomFieldConfig>({
      place: "profile fields",
      wanted: field as Partial<CustomFieldConfig>,
      id: "customFieldId",
      known: this.fields,
      load: () => this.refreshUserProfileCustomFields(),
      create: async () => {
        const position = this.fields.length + 1;
        return this.take(await this.data.createUserProfileCustomField({ ...field, position }));
      },
    });
    return inOrder(this.fields);
  }

  async updateUserProfileCustomField(
    field: EditedProfileField & { customFieldId: string },
  ): Promise<CustomFieldConfig[]> {
    return this.take(await this.data.updateUserProfileCustomField(field));
  }

  async deleteUserProfileCustomField(field: CustomFieldConfig): Promise<CustomFieldConfig[]> {
    const answer = await this.data.deleteUserProfileCustomField(field);
    const left = answer ? await this.take(answer) : await this.refreshUserProfileCustomFields();
    // The field is gone, also where there is a gap in the numbers now.
    return this.reorderUserProfileCustomFields(inOrder(left)).catch((error) => {
      vlRemoteLogger.error("AppSystemService: Error numbering the profile fields", error);
      return left;
    });
  }

  async reorderUserProfileCustomFields(fields: CustomFieldConfig[]): Promise<CustomFieldConfig[]> {
    const order = fields.map(({ customFieldId }, index) => ({
      customFieldId,
      position: index + 1,
    }));
    return this.take(await this.data.reorderUserProfileCustomFields(order));
  }

  private get fields(): CustomFieldConfig[] {
    return this.tenant.getTenantProperties().tenantConfigProfileFieldResponseList ?? [];
  }

  private async take(fields: CustomFieldConfig[]): Promise<CustomFieldConfig[]> {
    await this.tenant.takeProfileFields(fields);
    appEvents.emit("tenant-properties:updated");
    return fields;
  }
}

function inOrder(fields: CustomFieldConfig[]): CustomFieldConfig[] {
  return fields.toSorted((a, b) => a.position - b.position);
}
