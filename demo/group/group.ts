/*
 * Serves the reading and founding of groups and lets `groupChanges` add the rest to the same app,
 * so that the `signedIn` hook covers those routes too and `user!` holds in all of them.
 */
import type { NewGroup } from "../../app/common/groups/group";
import { adminsOnly, signedIn } from "../rights";
import type { Service } from "../server";
import { groupChanges } from "./group-changes";
import { groupsOf } from "./groups";

export const group: Service = (app, world) => {
  const groups = groupsOf(world);
  world.grants.push((user) => groups.rightsOf(user));
  app.addHook("preHandler", signedIn);

  app.get("", async ({ user }) => groups.of(user!));

  app.get("/admin", { preHandler: adminsOnly }, async ({ user }) => groups.managedFor(user!));

  // The second is for chats that the person has hidden.
  for (const path of ["/:groupId", "/:groupId/rapid"]) {
    app.get<{ Params: { groupId: string } }>(path, async ({ user, params }, reply) => {
      return groups.find(user!, params.groupId) ?? reply.code(404).send();
    });
  }

  app.post<{ Body: NewGroup }>("", async ({ user, body }, reply) => {
    // The own id is taken out first: if u3 sends u3 and u7, the partner is u7 and `others` is
    // empty. Only then can a block, in either direction, stop the chat.
    const [partner, ...others] = body.ownerRestriction.userIds.filter((id) => id !== user!.id);
    const isBlocked =
      world.blockedBy(user!.id).has(partner!) || world.blockedBy(partner!).has(user!.id);
    if (body.rapid && others.length === 0 && isBlocked) return reply.code(412).send();
    return groups.create(body, user!);
  });

  groupChanges(app, world);
};
