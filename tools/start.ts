import { existsSync } from "node:fs";
import { parseArgs } from "node:util";
import { build, createServer } from "vite";
import { answerSometimes } from "../demo/message/answers";
import { DEMO_PASSWORD } from "../demo/password";
import { createDemoBackEnd } from "../demo/server";
import { World } from "../demo/world";
import { readBuildSettings } from "./build-settings";
import { BUILD, serveBuild } from "./serve-build";

/**
 * Starts the app with its demo company, on one address. `--dev` shows changes of the code at once;
 * `--built` takes the app as it was built last. `--people 5000` makes the company that much larger,
 * `--groups 300` puts Anna into as many more groups, `--tasks 3000` gives her as many more tasks, and
 * `--messages 20000` gives the group of the Christmas party as many messages.
 */
const { values: options } = parseArgs({
  options: {
    dev: { type: "boolean" },
    built: { type: "boolean" },
    people: { type: "string" },
    groups: { type: "string" },
    messages: { type: "string" },
    tasks: { type: "string" },
  },
});
const ACCOUNTS = `
  Administrator  ada@corvane.example
  Superior       samir@corvane.example
  Member         anna@corvane.example, tom@corvane.example
  In German      birgit@corvane.example`;

/** The app that belongs to no company asks for one first. */
const COMPANIES = `
  Company-ID     Who signs in there
  corvane        ada@corvane.example, anna@corvane.example
  lindqvist      maja@lindqvist.example, hassan@lindqvist.example
  northgate      gita@northgate.example; Nora and Callum with their Northgate account
`;

const port = Number(process.env.PORT ?? 3000);

const world = new World({
  people: Number(options.people ?? 0),
  groups: Number(options.groups ?? 0),
  messages: Number(options.messages ?? 0),
  tasks: Number(options.tasks ?? 0),
});
const backEnd = createDemoBackEnd(world);
answerSometimes(world);
if (options.dev) {
  const address = await backEnd.listen({ port: 0, host: "127.0.0.1" });
  const server = await createServer({
    server: {
      port,
      strictPort: true,
      proxy: {
        // It tells the app addresses of its own, which must be those of this server.
        "/service": { target: address, changeOrigin: false },
        "/chat": { target: address, ws: true },
        "/demo/mailbox": address,
        "/demo/pages": address,
      },
    },
  });
  await server.listen().catch(portIsTaken);
} else {
  if (!options.built || !existsSync(BUILD)) await build({ logLevel: "warn" });
  await serveBuild(backEnd);
  await backEnd.listen({ port, host: "0.0.0.0" }).catch(portIsTaken);
}

const { appName, serverTenantKey } = readBuildSettings().BASE_CONFIG.settings;
console.log(`
  ${appName} is at  http://localhost:${port}
${serverTenantKey ? ACCOUNTS : COMPANIES}
  Password       ${DEMO_PASSWORD}

  Codes and links that the app sends  http://localhost:${port}/demo/mailbox
`);

function portIsTaken(error: Error): never {
  if (!/EADDRINUSE|already in use/.test(String(error))) throw error;
  console.error(`Port ${port} is taken: name another one in PORT.`);
  process.exit(1);
}
