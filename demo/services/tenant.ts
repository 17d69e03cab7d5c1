import type { Service } from "../server";

export const tenant: Service = (app, world) => {
  app.get<{ Querystring: { tenantName?: string; tenantKey?: string } }>(
    "/config/app/search",
    async ({ query }, reply) => {
      const { tenantName, tenantKey } = query;
      const company = world.companies.find(({ properties }) =>
        tenantName
          ? properties.tenantName === tenantName.trim().toLowerCase()
          : properties.tenantKey === tenantKey,
      );
      return company?.properties ?? reply.code(404).send({ message: "No such company" });
    },
  );
};
