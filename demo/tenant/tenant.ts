import type { FastifyRequest } from "fastify";
import type { Service } from "../server";
import type { TenantProperties } from "../../app/base/tenant/tenant-properties";
import { BACK_END, type Company } from "./companies";
import { defaultPrivacy, extraPrivacyOf, noticesOf, termsOf } from "./legal-texts";

/** Colours that the app makes of others. */
const DERIVED = /Color\w*(Default|Merge|MergeOriginal)$/;

const toAnswer = ({ properties }: Company, backEnd: string) =>
  JSON.stringify(properties).replaceAll(BACK_END, backEnd);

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
      return reply.type("application/json").send(toAnswer(company, `${protocol}://${host}`));
    },
  );

  app.put<{ Body: TenantProperties }>("/config/app", async (request, reply) => {
    const { user, body, protocol, host } = request;
    const company = world.company(user?.tenantKey);
    if (!user?.admin || !company) return reply.code(403).send();
    const backEnd = `${protocol}://${host}`;
    const { appKey, tenantKey, tenantName, iconURL } = company.properties;
    const sent = Object.entries(body).filter(([name]) => !DERIVED.test(name));
    const kept = JSON.stringify(Object.fromEntries(sent)).replaceAll(backEnd, BACK_END);
    company.properties = { ...JSON.parse(kept), appKey, tenantKey, tenantName, iconURL };
    return reply.type("application/json").send(toAnswer(company, backEnd));
  });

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
