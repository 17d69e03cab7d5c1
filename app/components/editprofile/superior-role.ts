import type { ProfileField } from "@/common/profile-fields/profile-field";

/**
 * Some values make those who have them superiors. Answers what has to happen to the role of a person
 * with these values, if anything.
 */
export function superiorRoleChange(
  isSuperior: boolean,
  profileFields: ProfileField[],
): "addRoleAppSuperior" | "removeRoleAppSuperior" | undefined {
  const isChosen = profileFields.flatMap(({ attributes, chosen }) =>
    attributes
      .filter(({ executeFunctionSetRoleSuperior }) => executeFunctionSetRoleSuperior)
      .map(({ multiSelectAttributeId }) => chosen.includes(multiSelectAttributeId)),
  );
  const shouldBe = isChosen.includes(true);
  if (isChosen.length === 0 || shouldBe === isSuperior) return undefined;
  return shouldBe ? "addRoleAppSuperior" : "removeRoleAppSuperior";
}
