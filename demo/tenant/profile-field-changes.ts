/*
 * Adds, orders, edits and deletes the custom profile fields of the signed-in user's company. The
 * handlers work on the live list in the company's properties, so a change holds without a separate
 * step that saves it. An edit runs its checks first and only then changes people and the list, so
 * that a refused one leaves both as they were.
 */
import type { FastifyInstance, FastifyRequest } from "fastify";
import type {
  CustomFieldConfig,
  EditedProfileField,
  MultiSelectAttribute,
} from "../../app/base/tenant/tenant-properties";
import { change } from "../user/people";
import type { DemoUser } from "../user/users";
import type { World } from "../world";

interface OfField {
  Params: { id: string };
}
interface Changed {
  Body: EditedProfileField & { position: number; appKey: string; tenantKey: string };
}
interface Order {
  Body: { profileFieldOrders: Pick<CustomFieldConfig, "customFieldId" | "position">[] };
}

/** What administrators make of the profile fields. Each call answers all of them. */
export function profileFieldChanges(app: FastifyInstance, world: World): void {
  const companyOf = ({ user }: FastifyRequest) => world.company(user!.tenantKey)!;
  // An absent list is created and stored with the company, as a push to a loose empty array would
  // be lost.
  const fieldsOf = (request: FastifyRequest) =>
    (companyOf(request).properties.tenantConfigProfileFieldResponseList ??= []);
  const colleaguesOf = ({ user }: FastifyRequest) => world.usersOf(user!.tenantKey);
  // One counter numbers both new fields and new values. It starts above ids such as 14 or 704,
  // which makeProfileFields gives.
  let lastId = 1000;

  // Drops what belongs only to the request, and gives a value without an id the next number. In a
  // new field with one new value the field becomes 1001 and the value 1002, because the caller
  // counts up before this runs.
  const toField = (body: Changed["Body"], customFieldId: string): CustomFieldConfig => {
    const { appKey, tenantKey, multiSelectAttributes, ...field } = body;
    void [appKey, tenantKey];
    const values = multiSelectAttributes?.map(
      ({ tempIdUntilEntityWasSaved, ...value }): MultiSelectAttribute => {
        void tempIdUntilEntityWasSaved;
        return { ...value, multiSelectAttributeId: value.multiSelectAttributeId ?? `${++lastId}` };
      },
    );
    // The id comes after the spread, so that the caller's wins over one in the body.
    return { ...field, customFieldId, multiSelectAttributes: values };
  };

  app.post<Changed>("/config/field", async (request) => {
    const fields = fieldsOf(request);
    fields.push(toField(request.body, String(++lastId)));
    return fields;
  });

  app.put<Order>("/config/field/order", async (request) => {
    const fields = fieldsOf(request);
    for (const { customFieldId, position } of request.body.profileFieldOrders) {
      const field = fields.find((one) => one.customFieldId === customFieldId);
      if (field) field.position = position;
    }
    return fields;
  });

  app.put<OfField & Changed>("/config/field/:id", async (request, reply) => {
    const fields = fieldsOf(request);
    const { id } = request.params;
    const index = fields.findIndex(({ customFieldId }) => customFieldId === id);
    const before = fields[index];
    if (!before) return reply.code(404).send();
    const key = `custom${id}` as const;
    const people = colleaguesOf(request);
    const after = toField(request.body, id);
    // Only switching uniqueness on asks for this check.
    if (after.unique && !before.unique && hasDuplicates(people.map((user) => user[key]))) {
      return reply.code(409).send({ message: "Duplicate values exist" });
    }
    const kept = idsOf(after);
    // Values 701, 702 and 703 edited down to 701 and 703 leave 702 here.
    const removed = idsOf(before).filter((one) => !kept.includes(one));
    // A value that the visibility of a user group still names must not go, so the answer lists
    // those groups.
    const userGroupIds = companyOf(request)
      .userGroups.filter(({ userVisibility }) =>
        userVisibility?.[key]?.some((one) => removed.includes(one)),
      )
      .map((group) => group.id);
    if (userGroupIds.length > 0)
      return reply.code(422).send({ status: { details: { userGroupIds } } });
    if (removed.length > 0) takeValues(people, key, removed);
    fields[index] = after;
    return fields;
  });

  app.delete<OfField>("/config/field/:id", async (request, reply) => {
    const fields = fieldsOf(request);
    const { id } = request.params;
    const index = fields.findIndex(({ customFieldId }) => customFieldId === id);
    if (index < 0) return reply.code(404).send();
    fields.splice(index, 1);
    for (const user of colleaguesOf(request)) delete user[`custom${id}`];
    return fields;
  });
}

const idsOf = ({ multiSelectAttributes = [] }: CustomFieldConfig) =>
  multiSelectAttributes.map(({ multiSelectAttributeId }) => multiSelectAttributeId);

function hasDuplicates(values: (string | undefined)[]): boolean {
  // Empty and absent values are no duplicates of each other: of "a", undefined, "" and "a" two are
  // filled and one is distinct, hence true.
  const filled = values.filter(Boolean);
  return new Set(filled).size < filled.length;
}

/** Nobody keeps what is no longer there. */
function takeValues(people: DemoUser[], key: `custom${string}`, removed: string[]): void {
  for (const user of people) {
    const chosen = user[key]?.split(",") ?? [];
    const left = chosen.filter((id) => !removed.includes(id));
    // Who had "701,702" keeps "701" once 702 goes, and who had only 702 is left with an empty
    // text. People who lose nothing are not touched.
    if (left.length < chosen.length) change(user, { [key]: left.join(",") });
  }
}
