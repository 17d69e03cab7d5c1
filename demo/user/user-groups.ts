/*
 * Lists, creates, replaces and deletes the user groups of the asking person's company. The
 * handlers change the one array that the company object in the world holds, so the people
 * searches, which read the same array, follow a change at once.
 */
import type { FastifyRequest } from "fastify";
import type { UserGroup } from "../../app/common/users/user-group";
import { remove } from "../lists";
import { isAllowed } from "../rights";
import type { Service } from "../server";

interface InGroup {
  Params: { id: string };
}

/** The calls about user groups. */
export const userGroups: Service = (app, world) => {
  const groups = ({ user }: FastifyRequest) => world.company(user!.tenantKey)!.userGroups;

  app.get("/usergroup", async (request) =>
    groups(request).filter(({ readProtection }) => isAllowed(request.user!, readProtection)),
  );
  app.get("/usergroup/admin", async (request) => groups(request));

  app.post<{ Body: UserGroup }>("/usergroup", async (request) => {
    // The id comes after the spread, so that one in the body cannot win.
    const group = { ...request.body, id: `ug${Date.now()}` };
    groups(request).push(group);
    return group;
  });
  // What is missing in it, such as a rule, is gone.
  app.put<InGroup & { Body: UserGroup }>("/usergroup/:id", async (request, reply) => {
    const { id } = request.params;
    const place = groups(request).findIndex((group) => group.id === id);
    if (place < 0) return reply.code(404).send();
    // The id from the path wins over one in the body, and the group keeps its place in the list.
    return (groups(request)[place] = { ...request.body, id });
  });
  app.delete<InGroup>("/usergroup/:id", async (request) => {
    remove(groups(request), ({ id }) => id === request.params.id);
    return {};
  });
};
