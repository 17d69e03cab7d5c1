import fastify from "fastify";
import { build } from "vite";
import { serveBuild } from "../serve-build";

interface ServedPage {
  address: string;
  close(): Promise<void>;
}

/** Serves a page beside the app as it would be built: a framework in development is twice as slow. */
export async function servePage(page: string): Promise<ServedPage> {
  const outDir = `node_modules/.bench/${page}`;
  await build({
    logLevel: "warn",
    build: { outDir, emptyOutDir: true, rolldownOptions: { input: `${page}/index.html` } },
  });
  const server = fastify();
  await serveBuild(server, outDir);
  const address = await server.listen({ port: 0, host: "127.0.0.1" });
  return { address: `${address}/${page}/index.html`, close: () => server.close() };
}
