/*
 * Gathers what the advanced search asks for and which selections the signed-in person may use. Two
 * text fields and three selections hold the input, and criteria turns them into a UserCriteria
 * each time it is read, so it reflects their current values. The selections are offered through
 * choices, which asks for the viewer's rights at each read and fills the options from the filters,
 * roles and languages.
 */
import { Field } from "@/common/forms/field";
import { Form } from "@/common/forms/form";
import { t, type TextKey } from "@/common/language/texts";
import { VlLanguageService } from "@/common/language/vl-language.service";
import { UserService } from "@/common/sign-in/user.service";
import { AppSystemService } from "@/common/tenant/app-system.service";
import { TenantConfigurationService } from "@/common/tenant/tenant-configuration.service";
import type { UserCriteria } from "@/common/users/user-data.service";
import { USER_STATE_FILTERS, type UserStateFilter } from "@/common/users/user-state-filter";
import { Live } from "@/live";
import { inject } from "@/registry";

interface Choice {
  /**
   * Each name is also that of a property of AdvancedSearch, so the two have to be renamed
   * together.
   */
  name: "userState" | "userRole" | "language";
  /**
   * A key that is still to be translated, while the labels of the options are finished texts.
   */
  label: TextKey;
  options: { value: string; label: string }[];
}

/** What the advanced search asks for. A field that is left empty asks for nothing. */
export class AdvancedSearch extends Live {
  private readonly user = inject(UserService);
  private readonly system = inject(AppSystemService);
  private readonly tenant = inject(TenantConfigurationService);
  private readonly languages = inject(VlLanguageService);

  readonly givenName = new Field("");
  readonly surname = new Field("");
  /**
   * Only the two text fields belong to the form; the three selections below are plain properties.
   */
  readonly form = new Form(this.givenName, this.surname);
  userState: UserStateFilter | "" = "";
  userRole: "ADMIN" | "SUPERIOR" | "" = "";
  language = "";

  get criteria(): UserCriteria {
    // The chosen state brings the criteria stored with its filter, and spreading an unset one adds
    // no keys. The keys after it are written even when they are undefined, so they win over keys
    // of the same name from the filter. With only the surname "Lee", lastname is "Lee" and role,
    // firstname and language are undefined.
    return {
      ...(this.userState && USER_STATE_FILTERS[this.userState].criteria),
      role: this.userRole || undefined,
      firstname: this.givenName.value || undefined,
      lastname: this.surname.value || undefined,
      language: this.language || undefined,
    };
  }

  /** Who invites people may ask how far they have come, who gives roles may ask who has them. */
  get choices(): Choice[] {
    const { inviteNotRegisteredUsersProtection } = this.tenant.getTenantProperties();
    const mayInvite = this.system.isProtectedButAllowedForCurrentUser(
      inviteNotRegisteredUsersProtection,
    );
    // The order here is the order of the result. An administrator who may not invite gets the role
    // alone, and somebody with neither right gets an empty list.
    return [
      ...(mayInvite ? [this.stateChoice()] : []),
      ...(this.user.hasRoleAdmin() ? [this.roleChoice()] : []),
      ...(mayInvite ? [this.languageChoice()] : []),
    ];
  }

  private stateChoice(): Choice {
    // The key of a filter becomes the value, because criteria looks the filter up again by that
    // key.
    const options = Object.entries(USER_STATE_FILTERS).map(([value, filter]) => ({
      value,
      label: t(filter.label),
    }));
    return { name: "userState", label: "common.label.user_invitation_status", options };
  }

  private roleChoice(): Choice {
    const options = [
      { value: "ADMIN", label: t("common.label.app_admin") },
      { value: "SUPERIOR", label: t("common.label.app_superior") },
    ];
    return { name: "userRole", label: "common.label.user_app_role", options };
  }

  private languageChoice(): Choice {
    const languages = this.languages.getAvailableLanguages(true);
    const options = languages.map(({ key, description }) => ({ value: key, label: description }));
    return { name: "language", label: "common.label.language", options };
  }
}
