import { t } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { UserService } from "@/base/session/user.service";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { ProfileFieldSearch } from "@/common/profile-fields/profile-field-search";
import { Live } from "@/live";
import { inject } from "@/registry";
import { Field } from "@/ui/forms/field";
import { Form } from "@/ui/forms/form";
import type { UserCriteria } from "./user-data.service";
import { USER_STATE_FILTERS, type UserStateFilter } from "./user-state-filter";

/** One of the fields that offer something to choose. */
interface Choice {
  name: "userState" | "userRole" | "language";
  label: string;
  options: { value: string; text: string }[];
}

/** What the advanced search asks for. A field that is left empty asks for nothing. */
export class AdvancedSearch extends Live {
  private readonly user = inject(UserService);
  private readonly system = inject(AppSystemService);
  private readonly languages = inject(VlLanguageService);

  readonly givenName = new Field("");
  readonly surname = new Field("");
  readonly form = new Form(this.givenName, this.surname);
  userState: UserStateFilter | "" = "";
  userRole: "ADMIN" | "SUPERIOR" | "" = "";
  language = "";
  readonly profileFields = new ProfileFieldSearch();

  /** Nobody chooses people for something whose account is deactivated. */
  constructor(private readonly isForChoosing = false) {
    super();
  }

  /** Also of what was typed just now: Enter may follow the last letter at once. */
  get criteria(): UserCriteria {
    return {
      enabled: this.isForChoosing || undefined,
      ...(this.userState && USER_STATE_FILTERS[this.userState].criteria),
      role: this.userRole || undefined,
      firstname: this.givenName.typed.trim() || undefined,
      lastname: this.surname.typed.trim() || undefined,
      language: this.language || undefined,
      ...this.profileFields.criteria,
    };
  }

  /** Then the button to search stands above the form, too, where the screen is small. */
  get isLong(): boolean {
    return this.profileFields.fields.length > (this.user.hasRoleAdmin() ? 3 : 5);
  }

  /** Who invites people may ask how far they have come, who gives roles may ask who has them. */
  get choices(): Choice[] {
    const isAdmin = this.user.hasRoleAdmin();
    const looksAfterAccounts = this.isForChoosing ? isAdmin : this.system.mayInvite();
    return [
      ...(looksAfterAccounts ? [this.stateChoice()] : []),
      ...(isAdmin ? [this.roleChoice()] : []),
      ...(looksAfterAccounts ? [this.languageChoice()] : []),
    ];
  }

  choose(name: Choice["name"], value: string): void {
    Object.assign(this, { [name]: value });
  }

  private stateChoice(): Choice {
    const states = Object.entries(USER_STATE_FILTERS).filter(
      ([state]) => !this.isForChoosing || state !== "user_state_deactivated",
    );
    return choice(
      "userState",
      t("common.label.user_invitation_status"),
      states.map(([value, { label }]) => ({ value, text: t(label) })),
    );
  }

  private roleChoice(): Choice {
    return choice("userRole", t("common.label.user_app_role"), [
      { value: "ADMIN", text: t("common.label.app_admin") },
      { value: "SUPERIOR", text: t("common.label.app_superior") },
    ]);
  }

  private languageChoice(): Choice {
    const languages = this.languages.getAvailableLanguages(true);
    return choice(
      "language",
      t("common.label.language"),
      languages.map(({ key, description }) => ({ value: key, text: description })),
    );
  }
}

/** Nothing chosen stands first. */
function choice(name: Choice["name"], label: string, options: Choice["options"]): Choice {
  const none = { value: "", text: t("common.placeholder.select", { name: label }) };
  return { name, label, options: [none, ...options] };
}
