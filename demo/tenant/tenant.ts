import type { FastifyRequest } from "fastify";
import type { Service } from "../server";
import { BACK_END } from "./companies";
import { defaultPrivacy, extraPrivacyOf, noticesOf, termsOf } from "./legal-texts";

export const tenant: Service = (app, world) => {
  app.get<{ Querystring: { appKey: string; tenantName?: string; tenantKey?: string } }>(
    "/config/app/search",
    async ({ query: { appKey, tenantName, tenantKey }, protocol, host }, reply) => {
      const company = world.companies.find(
        ({ properties }) =>
          properties.appKey === appKey &&
          (tenantName
            ? properties.tenantName === tenantName.trim().toLowerCase()
            : properties.tenantKey === tenantKey),
      );
      if (!company) return reply.code(404).send({ message: "No such company" });
      const record = JSON.stringify(company.properties);
      return reply
        .type("application/json")
        .send(record.replaceAll(BACK_END, `${protocol}://${host}`));
    },
  );

  const companyOf = ({ tenantKey }: FastifyRequest) =>
    (world.company(tenantKey) ?? world.companies[0]!).properties;
  app.get("/config/legal/term/public", async (request) => ({
    terms: termsOf(companyOf(request)),
  }));
  app.get("/config/legal/notice/public", async (request) => ({
    notices: noticesOf(companyOf(request)),
  }));
  app.get("/config/legal/privacy/public", async (request) => ({
    defaultPrivacy,
    extraPrivacy: extraPrivacyOf(companyOf(request)),
  }));
};
