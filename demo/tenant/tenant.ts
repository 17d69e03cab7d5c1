/*
 * Answers what the app asks about a company: its record, found by name or key, and its legal
 * texts, with the standard ones where none have been set. The changes by administrators come from
 * settings, registered beside these routes.
 */
import type { FastifyRequest } from "fastify";
import type { Service } from "../server";
import { defaultPrivacy, extraPrivacyOf, noticesOf, termsOf } from "./legal-texts";
import { settings } from "./settings";
import { toAnswer } from "./to-answer";

export const tenant: Service = (app, world) => {
  app.get<{ Querystring: { appKey: string; tenantName?: string; tenantKey?: string } }>(
    "/config/app/search",
    async ({ query: { appKey, tenantName, tenantKey }, protocol, host }, reply) => {
      // A name goes before the key and is compared trimmed and in lower case, so " Corvane " finds
      // "corvane". Stored names therefore have to be in lower case.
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

  // A scope of its own keeps the administrator hook away from the other routes here.
  void app.register(async (scope) => settings(scope, world));

  // A request that names no known company gets the texts of the first one instead of an error.
  const companyOf = ({ tenantKey }: FastifyRequest) =>
    world.company(tenantKey) ?? world.companies[0]!;
  app.get("/config/legal/term/public", async (request) => {
    const { legalTexts, properties } = companyOf(request);
    return { terms: legalTexts.term ?? termsOf(properties) };
  });
  app.get("/config/legal/notice/public", async (request) => {
    const { legalTexts, properties } = companyOf(request);
    return { notices: legalTexts.notice ?? noticesOf(properties) };
  });
  app.get("/config/legal/privacy/public", async (request) => {
    const { legalTexts, properties } = companyOf(request);
    return { defaultPrivacy, extraPrivacy: legalTexts.privacy ?? extraPrivacyOf(properties) };
  });
};
