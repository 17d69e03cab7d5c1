import type { FastifyInstance } from "fastify";
import { readFile } from "node:fs/promises";
import { join } from "node:path";

const PAGES = { "tides.html": "text/html", "wind-gauge-rs-40.pdf": "application/pdf" };

/** What quick links of the demo company lead to, where no other host is needed for it. */
export function linkedPages(app: FastifyInstance): void {
  for (const [name, type] of Object.entries(PAGES)) {
    app.get(`/demo/pages/${name}`, async (_, reply) =>
      reply.type(type).send(await readFile(join(import.meta.dirname, "pages", name))),
    );
  }
}
