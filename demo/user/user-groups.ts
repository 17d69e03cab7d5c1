import type { FastifyRequest } from "fastify";
import type { UserGroup } from "../../app/common/users/user-group";
import { remove } from "../lists";
import { isAllowed } from "../rights";
import type { Service } from "../server";

/** The calls about user groups. */
export const userGroups: Service = (app, world) => {
  const groups = ({ user }: FastifyRequest) => world.company(user!.tenantKey)!.userGroups;

  app.get("/usergroup", async (request) =>
    groups(request).filter(({ readProtection }) => isAllowed(request.user!, readProtection)),
  );
  app.get("/usergroup/admin", async (request) => groups(request));

  app.post<{ Body: UserGroup }>("/usergroup", async (request) => {
    const group = { ...request.body, id: `ug${Date.now()}` };
    groups(request).push(group);
    return group;
  });
  app.put<{ Body: UserGroup }>("/usergroup/:id", async (request, reply) => {
    const group = groups(request).find(({ id }) => id === request.body.id);
    return group ? Object.assign(group, request.body) : reply.code(404).send();
  });
  app.delete<{ Params: { id: string } }>("/usergroup/:id", async (request) => {
    remove(groups(request), ({ id }) => id === request.params.id);
    return {};
  });
};
