import type { LanguageContainer } from "@/base/language/vl-language.service";
import type { Protection } from "@/base/tenant/tenant-properties";

type Id = string;

/** Some people of the company under one name: picked ones, and all whose profile fits a rule. */
export interface UserGroup {
  id: Id;
  title: LanguageContainer;
  description?: LanguageContainer;
  additionalUserIds?: Id[];
  readProtection?: Protection;
  /**
   * The rule: chosen values under "custom" and the id of the field. One value of each field must
   * fit. An empty rule takes everybody, a missing one nobody.
   */
  userVisibility?: Record<string, Id[]>;
}
