/*
 * Turns the HTTP calls of the flow service into calls on the dispatches of a World. A definition
 * is a kind of dispatch, a mapping is one dispatch of that kind, and its entries are the single
 * documents in it. Uploads add entries to a mapping, and a separate delivery call sends them off.
 * Lookups take the calling user along, and a mapping that isn't found for that user is answered
 * with 404. Calls that manage the definitions sit in a scope of their own for administrators.
 */
import type { FastifyInstance, FastifyReply, FastifyRequest } from "fastify";
import type {
  DocumentDispatchDefinition,
  DocumentDispatchMapping,
} from "../../app/common/document-dispatch/dispatch";
import { readUpload } from "../document/read-upload";
import { setIn } from "../lists";
import { adminsOnly } from "../rights";
import type { World } from "../world";
import { dispatchesOf, type KeptMapping } from "./dispatches";

interface ById {
  Params: { id: string; entryId: string };
}

/** The calls of the flow service for documents that are sent to people one by one. */
export function documentDispatch(app: FastifyInstance, world: World): void {
  const dispatches = dispatchesOf(world);
  definitionCalls(app, world);

  /** What somebody may not send is not there. */
  const withMapping =
    (work: (kept: KeptMapping, request: FastifyRequest<ById>, reply: FastifyReply) => unknown) =>
    async (request: FastifyRequest<ById>, reply: FastifyReply) => {
      const kept = dispatches.findMapping(request.params.id, request.user!);
      return kept ? work(kept, request, reply) : reply.code(404).send({ message: "Deleted" });
    };

  app.post<{ Body: DocumentDispatchMapping }>("/mapping", async ({ body, user }, reply) => {
    // The kind comes from the body, so it is checked against those the caller may send before a
    // mapping is stored under it.
    const isOwn = dispatches
      .definitionsFor(user!)
      .some(({ id }) => id === body.dispatchDefinitionId);
    if (!isOwn) return reply.code(404).send({ message: "Deleted" });
    return dispatches.recordFor(dispatches.addMapping(body, user!));
  });
  app.put<{ Body: { dispatchMappingId: string } }>(
    "/mapping/delivery",
    async ({ body, user }, reply) => {
      // The id is in the body here, so withMapping, which reads it from the address, is of no use.
      const kept = dispatches.findMapping(body.dispatchMappingId, user!);
      if (!kept) return reply.code(404).send({ message: "Deleted" });
      // The arguments are evaluated first: deliver runs, and tell is then given what it returned.
      dispatches.tell(kept, dispatches.deliver(kept), user!);
      return {};
    },
  );
  app.get<ById>(
    "/mapping/:id",
    withMapping(({ entries }) => ({ entries })),
  );
  app.put<ById>(
    "/mapping/:id",
    withMapping((kept, { body }) => {
      // Replaces the whole mapping, so a setting left out of the body is gone. The id stands last
      // in order to win over one in the body.
      kept.mapping = { ...(body as DocumentDispatchMapping), id: kept.mapping.id };
      return dispatches.recordFor(kept);
    }),
  );
  app.delete<ById>(
    "/mapping/:id",
    withMapping((kept) => {
      dispatches.deleteMapping(kept);
      return {};
    }),
  );
  app.delete<ById>(
    "/mapping/:id/entry/:entryId",
    withMapping((kept, { params }) => {
      dispatches.deleteEntry(kept, params.entryId);
      return {};
    }),
  );
  app.post<ById>(
    "/mapping/:id/document",
    withMapping(async (kept, request, reply) => {
      const upload = await readUpload(request);
      if (!upload) return reply.code(400).send({ message: "No file" });
      dispatches.addEntry(kept, upload, request.user!);
      return { status: "OK" };
    }),
  );
}

function definitionCalls(app: FastifyInstance, world: World): void {
  const dispatches = dispatchesOf(world);

  app.get("/definition", async ({ user }) => dispatches.definitionsFor(user!));
  app.get<ById>("/definition/:id/mapping", async ({ params, user }) =>
    dispatches.mappingsOf(params.id, user!).map((kept) => dispatches.recordFor(kept)),
  );
  app.put<ById & { Body: { favorite: boolean } }>(
    "/definition/:id/favorite",
    async ({ params, user, body }, reply) => {
      const kept = dispatches.findDefinition(params.id, user!);
      if (!kept) return reply.code(404).send({ message: "Deleted" });
      // A favourite belongs to one person, so it is kept beside the definition and merged into the
      // answer for the caller.
      setIn(kept.favoriteOf, user!.id, body.favorite);
      return { ...kept.definition, favorite: body.favorite };
    },
  );

  // In Fastify, register opens a scope of its own: the hook for administrators holds for the
  // routes in here and leaves those above open to others.
  void app.register(async (admins) => {
    admins.addHook("preHandler", adminsOnly);
    admins.get("/definition/admin", async ({ user }) => dispatches.allDefinitions(user!));
    admins.post<{ Body: DocumentDispatchDefinition }>("/definition", async ({ user, body }) => {
      dispatches.addDefinition(body, user!);
      return {};
    });
    // Fastify's router prefers a fixed address to one with a parameter, so "order" isn't taken for
    // the id of a definition.
    admins.put<{
      Body: { dispatchDefinitionOrders: { dispatchDefinitionId: string; position: number }[] };
    }>("/definition/order", async ({ user, body }) => {
      for (const { dispatchDefinitionId, position } of body.dispatchDefinitionOrders) {
        // Ids that can't be found for the caller are passed over, and the others still get their
        // position.
        const kept = dispatches.findDefinition(dispatchDefinitionId, user!);
        if (kept) kept.definition.position = position;
      }
      return {};
    });
    admins.put<ById & { Body: DocumentDispatchDefinition }>(
      "/definition/:id",
      async ({ params, user, body }) => {
        const kept = dispatches.findDefinition(params.id, user!)!;
        // The id of the address wins over one in the body, so an edit can't turn one definition
        // into another.
        kept.definition = { ...body, id: params.id };
        return {};
      },
    );
    admins.delete<ById>("/definition/:id", async ({ params, user }) => {
      dispatches.deleteDefinition(params.id, user!);
      return {};
    });
  });
}
