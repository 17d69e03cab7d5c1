/*
 * Serves the quick links from memory: a list for visitors, the list and favourites of members, and
 * the upkeep by admins. The routes share the list kept, in which each link carries its company and
 * the ids of those who marked it. Lookups go through inOrder, which narrows to one company and
 * sorts by position, and recordFor sets the favourite for the member who asks. The checks of
 * rights sit in registered scopes, so they bind only the routes beside them.
 */
import type { FastifyRequest } from "fastify";
import type { LinkRecord } from "../../app/common/links/link-record";
import { setIn } from "../lists";
import { adminsOnly, signedIn } from "../rights";
import type { Service } from "../server";
import { BACK_END } from "../tenant/companies";
import { reaches } from "../user/people";
import type { DemoUser } from "../user/users";
import { firstLinks } from "./first-links";

interface Kept {
  tenantKey: string;
  link: LinkRecord;
  /** The ids of those who have marked it. */
  favoriteOf: Set<string>;
}

type InLink = { Params: { id: string } };

/** The quick links of the content service. */
export const link: Service = (app, world) => {
  let kept: Kept[] = firstLinks().map((first) => ({
    tenantKey: "corvane",
    link: first,
    favoriteOf: new Set(first.favorite ? world.users.map(({ id }) => id) : []),
  }));
  let count = 1000;
  const recordFor = (user: DemoUser, { link: record, favoriteOf }: Kept): LinkRecord => ({
    ...record,
    favorite: favoriteOf.has(user.id),
  });
  const inOrder = (company: string) =>
    kept
      .filter(({ tenantKey }) => tenantKey === company)
      .toSorted((one, other) => one.link.position - other.link.position);
  const find = (user: DemoUser, id: string) =>
    inOrder(user.tenantKey).find((one) => one.link.id === id);
  /** Links that say for which kind of app they are show in no other. */
  const isFor = ({ headers }: FastifyRequest, { iosOnly, androidOnly, webOnly }: LinkRecord) => {
    const system = String(headers["x-os"] ?? "WEB");
    // For IOS this reads iosOnly; a system not listed gives undefined and gets only links without
    // any such mark. A link with webOnly alone is thus hidden from IOS.
    const isMeant = { IOS: iosOnly, ANDROID: androidOnly, WEB: webOnly }[system];
    return isMeant || !(iosOnly || androidOnly || webOnly);
  };
  const of = (user: DemoUser) =>
    inOrder(user.tenantKey)
      .filter(({ link: record }) => record.activeInInternalArea)
      .filter(({ link: record }) => reaches(world, record.readerRestriction, user))
      .map((one) => recordFor(user, one));
  // Handed over as a function, so each call reckons with links added, changed or removed since.
  world.grants.push((user) => of(user).map(({ id }) => `LV#${id}`));

  // Some lead to pages of the demo itself.
  app.addHook("onSend", async ({ protocol, host }, _reply, answer) =>
    typeof answer === "string" ? answer.replaceAll(BACK_END, `${protocol}://${host}`) : answer,
  );
  app.get("/link/public", async (request) =>
    inOrder(request.tenantKey)
      .map(({ link: record }) => record)
      .filter((record) => record.activeInPublicArea && isFor(request, record)),
  );

  void app.register(async (members) => {
    members.addHook("preHandler", signedIn);
    members.get("/link", async (request) =>
      of(request.user!).filter((record) => isFor(request, record)),
    );
    members.put<InLink & { Body: { favorite: boolean } }>(
      "/link/:id/favorite",
      async ({ user, params, body }, reply) => {
        // The search covers the user's own company only, so the id of another company's link ends
        // in 404 as well.
        const found = find(user!, params.id);
        if (!found) return reply.code(404).send();
        setIn(found.favoriteOf, user!.id, body.favorite);
        return recordFor(user!, found);
      },
    );
  });

  void app.register(async (admins) => {
    admins.addHook("preHandler", signedIn);
    admins.addHook("preHandler", adminsOnly);
    admins.get("/link/admin", async ({ user }) =>
      inOrder(user!.tenantKey).map((one) => recordFor(user!, one)),
    );
    admins.post<{ Body: LinkRecord }>("/link", async ({ user, body }) => {
      // Set after the spread, the new id wins over one in the body; the first is l1001, apart from
      // link1 and its like.
      const record = { ...body, id: `l${++count}` };
      kept.push({ tenantKey: user!.tenantKey, link: record, favoriteOf: new Set() });
      return record;
    });
    admins.put<{ Body: { linkOrders: { linkId: string; position: number }[] } }>(
      "/link/order",
      async ({ user, body }) => {
        for (const { linkId, position } of body.linkOrders) {
          const found = find(user!, linkId);
          // Unknown ids are passed over, and the rest still get their positions.
          if (found) found.link = { ...found.link, position };
        }
        return {};
      },
    );
    admins.put<InLink & { Body: LinkRecord }>(
      "/link/:id",
      async ({ user, params, body }, reply) => {
        const found = find(user!, params.id);
        if (!found) return reply.code(404).send();
        found.link = { ...body, id: params.id };
        return found.link;
      },
    );
    admins.delete<InLink>("/link/:id", async ({ user, params }) => {
      const found = find(user!, params.id);
      // Without a match, found is undefined, which equals no entry, so the list stays whole and
      // the answer is the same.
      kept = kept.filter((one) => one !== found);
      return {};
    });
  });
};
