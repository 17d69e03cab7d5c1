/*
 * Answers the statistics call with the figures of the asker's own company for the period asked
 * for, to signed-in administrators only.
 */
import { adminsOnly, signedIn } from "../rights";
import type { Service } from "../server";
import { reportOf } from "./past-days";

interface Wish {
  Querystring: { start: string; end: string };
}

export const report: Service = (app, world) => {
  app.addHook("preHandler", signedIn);

  app.addHook("preHandler", adminsOnly);
  app.get<Wish>("/statistic", async ({ user, query }) =>
    reportOf(world, user!.tenantKey, query.start, query.end),
  );
};
