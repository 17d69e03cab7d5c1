/*
 * Builds the demo company's fixed list of user groups, with each rule turning value names into ids
 * by the given profile fields. `isMember` reads the result: every field of a rule must match, so
 * an empty rule takes in everybody, while a group without a rule has only the people it lists.
 */
import type { CustomFieldConfig } from "../../app/base/tenant/tenant-properties";
import type { UserGroup } from "../../app/common/users/user-group";
import { FIELD, valueIds } from "../tenant/profile-fields";

/** The user groups of Corvane: some by a rule on the profile, one by its members. */
export function makeUserGroups(fields: CustomFieldConfig[]): UserGroup[] {
  // Each call makes an object with one field, so two can be spread together and both must then
  // hold, as for `ug3`.
  const rule = (field: string, name: string) => ({
    [`custom${field}`]: [valueIds(fields, field, [name])],
  });
  // The ids need the form `ug` plus digits, by which `restrictionTo` tells groups from people, and
  // `everybody` relies on `ug1`.
  return [
    {
      id: "ug1",
      title: { en: "All colleagues", de: "Alle im Unternehmen" },
      userVisibility: {},
    },
    {
      id: "ug2",
      title: { en: "Production", de: "Produktion" },
      description: { en: "Everybody on the shop floor", de: "Alle in der Fertigung" },
      userVisibility: rule(FIELD.department, "Production"),
    },
    {
      id: "ug3",
      title: { en: "Engineering in Hamburg", de: "Entwicklung in Hamburg" },
      userVisibility: { ...rule(FIELD.department, "Engineering"), ...rule(FIELD.site, "Hamburg") },
    },
    {
      id: "ug4",
      title: { en: "First aiders", de: "Ersthelfer" },
      userVisibility: rule(FIELD.duties, "First aider"),
    },
    {
      id: "ug5",
      title: { en: "Works council", de: "Betriebsrat" },
      userVisibility: rule(FIELD.duties, "Works council"),
    },
    {
      id: "ug6",
      title: { en: "Leadership team", de: "Führungskreis" },
      description: { en: "Meets every first Monday", de: "Trifft sich jeden ersten Montag" },
      additionalUserIds: ["u1", "u2", "u5", "u6", "u9", "u45"],
      readProtection: ["SUPERIOR"],
    },
  ];
}
