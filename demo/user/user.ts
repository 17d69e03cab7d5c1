/*
 * Answers the lookups and searches for people, and has other functions add the remaining routes to
 * the same app. Accounts go through recordFor before they are sent, which makes of them what the
 * asking person may see. Searches start from visible and so leave out whoever is deleted, while
 * lookups by id use named, which keeps them.
 */
import type { FastifyRequest } from "fastify";
import type { LoginName } from "../../app/common/contact/login-name";
import type { UserSearchAnswer } from "../../app/common/users/user-data.service";
import type { UserGroup } from "../../app/common/users/user-group";
import { signedIn } from "../rights";
import type { Service } from "../server";
import { imports } from "./imports";
import { addNotificationSettings } from "./notification-settings";
import { type Criteria, findUsers, isMember, recordFor } from "./people";
import { userChanges } from "./user-changes";
import { userGroups } from "./user-groups";
import { userPasswords } from "./user-passwords";

interface OfUser {
  Params: { userId: string };
}
interface Search {
  Querystring: Criteria & { value?: string; limit?: string };
}

export const user: Service = (app, world) => {
  // The hook covers the routes that the functions below add as well, since they get the same app.
  app.addHook("preHandler", signedIn);
  addNotificationSettings(app, world);

  /** Everybody whom the asking person may see, as that person sees them. */
  const visible = (request: FastifyRequest) => {
    const asking = request.user!;
    return world.usersOf(asking.tenantKey).map((user) => recordFor(user, asking, world));
  };
  /** Also those who are deleted: what they have written still names them. */
  const named = ({ user: asking }: FastifyRequest, ids: string[]) =>
    world.users
      .filter(({ id, tenantKey }) => tenantKey === asking!.tenantKey && ids.includes(id))
      .map((user) => recordFor(user, asking!, world));

  // One id arrives as a string, several as an array and none as undefined. Wrapping and flattening
  // make a list of each: "u1" becomes ["u1"], and undefined becomes [].
  app.get<{ Querystring: { ids?: string | string[] } }>("", async (request) =>
    named(request, [request.query.ids ?? []].flat()),
  );

  // The router prefers fixed paths, so "/lookup" and "/search" are not taken for ids.
  app.get<OfUser>("/:userId", async (request, reply) => {
    const [found] = named(request, [request.params.userId]);
    return found ?? reply.code(404).send();
  });

  app.get<{ Querystring: LoginName }>("/lookup", async (request, reply) => {
    const found = world.owner(request.user!.tenantKey, request.query);
    return found ? recordFor(found, request.user!, world) : reply.code(404).send();
  });

  app.get<Search>("/search", async (request) => {
    const { value = "", limit } = request.query;
    // The constant listed is declared further down, which works because handlers run only after
    // the whole service has been set up.
    return answer(findUsers(listed(request), { anyName: value }), limit);
  });
  app.get<Search>("/search/advanced", async (request) => {
    // The limit is taken out, or findUsers would get it as one of the criteria.
    const { limit, ...criteria } = request.query;
    return answer(findUsers(listed(request), criteria), limit);
  });

  /** Members do not find those who have taken themselves off the directory. */
  const listed = (request: FastifyRequest) => {
    const { admin, superior } = request.user!;
    return visible(request).filter(({ notSearchable }) => admin || superior || !notSearchable);
  };

  app.put<{ Body: { userIds: string[]; userGroupIds: string[] } }>("/search", async (request) => {
    const { userIds, userGroupIds } = request.body;
    const groups = world
      .company(request.user!.tenantKey)!
      .userGroups.filter(({ id }) => userGroupIds.includes(id));
    // Filtering the people, rather than gathering the members of each group, keeps somebody who is
    // named and also in two groups from appearing twice. Unlike the searches above, this one
    // includes people who are not searchable.
    const users = visible(request).filter(
      (user) => userIds.includes(user.id) || groups.some((group) => isMember(user, group)),
    );
    return { users };
  });
  app.put<{ Body: { visibility: UserGroup["userVisibility"] } }>(
    "/search/visibility",
    async (request) => {
      const { visibility: userVisibility } = request.body;
      // The rule is tried without a group that has it, as isMember needs no more than
      // userVisibility.
      return visible(request)
        .filter((user) => isMember(user, { userVisibility }))
        .map(({ id }) => id);
    },
  );

  userChanges(app, world);
  userGroups(app, world);
  imports(app, world);
  userPasswords(app, world);
};

/** The app asks for one more than it shows, to learn that there are more. */
function answer(users: UserSearchAnswer["users"], limit = "20"): UserSearchAnswer {
  // The limit arrives as text. With 58 matches and a limit of "5", five people are sent and
  // fullCount is 58.
  return { users: users.slice(0, Number(limit)), fullCount: users.length };
}
