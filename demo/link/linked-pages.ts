import fastifyStatic from "@fastify/static";
import type { FastifyInstance } from "fastify";
import { join } from "node:path";

const FOLDERS = { pages: "pages", pictures: "../content/pictures" };

/** What quick links of the demo company lead to, where no other host is needed for it. */
export function linkedPages(app: FastifyInstance): void {
  for (const [name, folder] of Object.entries(FOLDERS)) {
    const root = join(import.meta.dirname, folder);
    void app.register(fastifyStatic, { root, prefix: `/demo/${name}/`, decorateReply: false });
  }
}
