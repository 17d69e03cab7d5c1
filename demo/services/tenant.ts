/*
 * Answers one lookup: the properties of the first company that fits an app key and a name or
 * tenant key, or 404.
 */
import type { Service } from "../server";

export const tenant: Service = (app, world) => {
  app.get<{ Querystring: { appKey: string; tenantName?: string; tenantKey?: string } }>(
    "/config/app/search",
    async ({ query: { appKey, tenantName, tenantKey } }, reply) => {
      // A tenantName, unless empty, decides alone, and tenantKey is then ignored.
      const company = world.companies.find(
        ({ properties }) =>
          properties.appKey === appKey &&
          (tenantName
            ? properties.tenantName === tenantName.trim().toLowerCase()
            : properties.tenantKey === tenantKey),
      );
      return company?.properties ?? reply.code(404).send({ message: "No such company" });
    },
  );
};
