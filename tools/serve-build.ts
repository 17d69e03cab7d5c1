import fastifyStatic from "@fastify/static";
import type { FastifyInstance } from "fastify";
import { join, resolve } from "node:path";
import { fileURLToPath } from "node:url";
import { PAGE_HEADERS } from "./page-headers";

export const BUILD = fileURLToPath(new URL("../dist", import.meta.url));

/** Serves the app as it was built last, as any server should. */
export async function serveBuild(server: FastifyInstance, root = BUILD): Promise<void> {
  await server.register(fastifyStatic, {
    root: resolve(root),
    cacheControl: false,
    // The name of a built file changes with what is in it: nobody has to ask for it twice.
    setHeaders: (response, path) => {
      const isBuilt = path.startsWith(join(resolve(root), "assets"));
      const lifetime = isBuilt ? "public, max-age=31536000, immutable" : "no-cache";
      response.setHeader("cache-control", lifetime);
      for (const [name, value] of Object.entries(PAGE_HEADERS)) response.setHeader(name, value);
    },
  });
}
