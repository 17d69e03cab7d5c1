import { type ProfileField, valuesToStore } from "@/common/profile-fields/profile-field";
import { chosenIds, type ProfileValues } from "@/common/profile-fields/profile-values";
import type { User } from "@/common/users/user";

/**
 * Some values make those who have them superiors. Answers what has to happen to the role when these
 * fields are saved, if anything: only the first such value gives it, and only the last one takes it, or
 * every save would undo what administrators have decided about it.
 */
export function superiorRoleChange(
  user: User,
  profileFields: ProfileField[],
): "addRoleAppSuperior" | "removeRoleAppSuperior" | undefined {
  const makesSuperior = (values: ProfileValues) =>
    profileFields.some(({ id, attributes }) => {
      const chosen = chosenIds(values[`custom${id}`]);
      return attributes.some(
        ({ executeFunctionSetRoleSuperior, multiSelectAttributeId }) =>
          executeFunctionSetRoleSuperior && chosen.includes(multiSelectAttributeId),
      );
    });
  const shouldBe = makesSuperior(valuesToStore(profileFields, user));
  if (shouldBe === makesSuperior(user) || shouldBe === user.superior) return undefined;
  return shouldBe ? "addRoleAppSuperior" : "removeRoleAppSuperior";
}
