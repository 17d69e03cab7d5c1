/*
 * Builds a Fastify app that answers the calls below "/service/" from one world held in memory. A
 * first hook finds out the company and the user of a request, the handler of a service then does
 * the work, and a last hook adds a fresh token to the answer. Each part is registered in a scope
 * of its own, so hooks that one adds, as the report does, do not reach the others.
 */
import multipart from "@fastify/multipart";
import websocket from "@fastify/websocket";
import fastify, { type FastifyInstance, type FastifyRequest } from "fastify";
import { ai } from "./ai/ai";
import { authentication } from "./authentication/authentication";
import { identityProvider } from "./authentication/identity-provider";
import { badge } from "./badge/badge";
import { calendar } from "./calendar/calendar";
import { calendarFeed } from "./calendar/feed";
import { content } from "./content/content";
import { document } from "./document/document";
import { event } from "./event/event";
import { flow } from "./flow/flow";
import { group } from "./group/group";
import { image } from "./image/image";
import { link } from "./link/link";
import { linkedPages } from "./link/linked-pages";
import { map } from "./map/map";
import { chatSocket } from "./message/chat-socket";
import { message } from "./message/message";
import { registration } from "./registration/registration";
import { report } from "./report/report";
import { search } from "./search/search";
import { task } from "./task/task";
import { isSwitchedOff } from "./tenant/modules";
import { tenant } from "./tenant/tenant";
import { makeToken, readToken } from "./token";
import { user } from "./user/user";
import type { DemoUser } from "./user/users";
import { World } from "./world";

/** One back-end service: its calls, below "/service/<name>/v1/". */
export type Service = (app: FastifyInstance, world: World) => void;

/**
 * The keys become part of the path, so renaming one moves all its calls.
 */
const services: Record<string, Service> = {
  ai,
  authentication,
  content,
  badge,
  document,
  event,
  flow,
  group,
  "identity-provider": identityProvider,
  image,
  message,
  registration,
  report,
  task,
  tenant,
  user,
};

declare module "fastify" {
  interface FastifyRequest {
    /** The company whose app asks; empty where the request names none. */
    tenantKey: string;
    /** Who asks, by the sign-in token of the request. */
    user?: DemoUser;
  }
}

/** A stand-in for the back end, with a world of its own. */
export function createDemoBackEnd(world = new World()): FastifyInstance {
  // Up to 52,428,800 bytes, far above Fastify's usual limit of 1 MiB.
  const app = fastify({ bodyLimit: 50 * 1024 * 1024 });
  app.decorateRequest("tenantKey", "");
  app.decorateRequest("user", undefined);
  void app.register(multipart);
  void app.register(websocket);
  void app.register(async (scope) => chatSocket(scope, world));

  app.addHook("onRequest", async (request, reply) => {
    const tenantKey = String(request.headers["x-tenant-key"] ?? "");
    request.tenantKey = tenantKey;
    const token = tokenOf(request);
    // Without a token the request goes on as a visitor's, and `signedIn` refuses it where needed.
    if (!token) return;
    const user = world.user(readToken(token) ?? "");
    // A token from "corvane" sent with the key "lindqvist" gets a 401. Without a key the token
    // alone decides.
    const isOfCompany = !tenantKey || tenantKey === user?.tenantKey;
    // Whoever was deactivated or deleted meanwhile is signed out.
    const isInUse = user?.enabled && user.state !== "DELETED";
    if (!isInUse || !isOfCompany) return reply.code(401).send({ message: "Unknown token" });
    // Set before the module check, so that a 410 carries a new token too.
    request.user = user;
    const { properties } = world.company(user.tenantKey)!;
    if (isSwitchedOff(request.url, properties)) {
      // Browsers keep this answer for good, also when the module is back.
      return reply.code(410).header("cache-control", "no-store").send();
    }
  });
  // Every answer renews the token: a right that it has changed is in there already.
  app.addHook("onSend", async ({ user }, reply) => {
    // A token set by the handler itself, as after choosing a password, stays.
    if (user && !reply.hasHeader("X-AUTH-TOKEN")) {
      // Not awaited: the answer cannot go out before this hook ends, so waiting for it here would
      // never finish.
      void reply.header("X-AUTH-TOKEN", makeToken(user, world));
    }
  });

  // Fastify prefers the more exact route, so this one gets only what no service answers.
  app.all("/service/*", async ({ method, url }, reply) => {
    console.warn(`The demo does not answer ${method} ${url.split("?")[0]}`);
    return reply.code(501).send({ message: "Not part of the demo" });
  });
  app.get("/demo/mailbox", (_, reply) => reply.type("text/html").send(world.mailbox.toHtml()));
  linkedPages(app);

  // These share their prefix with the `content` service, so a method and path may be defined in
  // just one of them.
  for (const part of [calendar, map, link, search]) {
    void app.register(async (scope) => part(scope, world), { prefix: "/service/content/v1" });
  }
  void app.register(async (scope) => calendarFeed(scope, world), { prefix: "/service/user/v1" });
  for (const [name, service] of Object.entries(services)) {
    void app.register(async (scope) => service(scope, world), { prefix: `/service/${name}/v1` });
  }
  return app;
}

function tokenOf({ headers, query }: FastifyRequest): string | undefined {
  // Browsers cannot add a header to a plain link or a WebSocket, so the query may carry the token.
  // The header wins if both are there.
  const inQuery = (query as Record<string, string>)["X-AUTH-TOKEN"];
  return (headers["x-auth-token"] as string | undefined) ?? inQuery;
}
