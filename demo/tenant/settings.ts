/*
 * Stores what administrators change for their company: its record, gateway and outbound settings,
 * legal texts and, through profileFieldChanges, the profile fields. All of it is written to the
 * company object in the world, from which the reading routes answer. The caller has to provide a
 * scope of its own, since the hook holds for the routes registered there.
 */
import type { FastifyInstance, FastifyRequest } from "fastify";
import type { Oauth2Settings } from "../../app/base/tenant/tenant-data.service";
import type { TenantProperties } from "../../app/base/tenant/tenant-properties";
import { adminsOnly } from "../rights";
import type { World } from "../world";
import { BACK_END } from "./companies";
import { profileFieldChanges } from "./profile-field-changes";
import { toAnswer } from "./to-answer";

/** Colours that the app makes of others. */
const DERIVED = /Color\w*(Default|Merge|MergeOriginal)$/;

/** What administrators set for their company. Whoever loads its record next has it. */
export function settings(app: FastifyInstance, world: World): void {
  app.addHook("preHandler", adminsOnly);
  const companyOf = ({ user }: FastifyRequest) => world.company(user!.tenantKey)!;

  app.put<{ Body: TenantProperties }>("/config/app", async (request, reply) => {
    const company = companyOf(request);
    const backEnd = `${request.protocol}://${request.host}`;
    // Read before the record is replaced and put last in the new one, so that a request can't
    // change these four.
    const { appKey, tenantKey, tenantName, iconURL } = company.properties;
    // A name like "menuColorDefault" is dropped, while "menuColor" stays.
    const sent = Object.entries(request.body).filter(([name]) => !DERIVED.test(name));
    // The opposite of toAnswer: the address by which the back end was asked becomes BACK_END
    // again, so that a later reader gets the address they use themselves.
    const kept = JSON.stringify(Object.fromEntries(sent)).replaceAll(backEnd, BACK_END);
    // The body replaces the record as a whole, so another property that it leaves out is gone.
    company.properties = { ...JSON.parse(kept), appKey, tenantKey, tenantName, iconURL };
    return reply.type("application/json").send(toAnswer(company, backEnd));
  });

  profileFieldChanges(app, world);

  app.put<{ Body: { rawPassword: string } }>("/config/gateway/credentials", async (request) => {
    const { properties } = companyOf(request);
    // A name that exists stays; otherwise the company "corvane" gets "api-corvane".
    properties.gatewayUsername ??= `api-${properties.tenantKey}`;
    return {};
  });

  app.put<{ Body: Oauth2Settings }>("/config/outbound/authentication", async (request) => {
    const { cloud, tenantId, clientId, mappingAdmin, mappingSuperior, languages } = request.body;
    const { properties } = companyOf(request);
    Object.assign(properties, {
      outboundAuthenticationCloud: cloud,
      outboundAuthenticationTenantId: tenantId,
      outboundAuthenticationClientId: clientId,
      outboundAuthenticationMappingAdmin: mappingAdmin,
      outboundAuthenticationMappingSuperior: mappingSuperior,
      outboundAuthenticationLanguages: languages ?? properties.outboundAuthenticationLanguages,
    });
    return {};
  });

  // Path and body name the same text differently: what is sent to privacy as extraPrivacies is
  // stored under privacy.
  for (const [kind, field] of [
    ["notice", "notices"],
    ["term", "terms"],
    ["privacy", "extraPrivacies"],
  ] as const) {
    app.put<{ Body: Record<string, Record<string, string>> }>(
      `/config/legal/${kind}`,
      async (request) => {
        const company = companyOf(request);
        const lastModified = new Date().toISOString();
        const texts = Object.entries(request.body[field]!);
        // Replaces all languages of this kind, so one that is not sent disappears.
        company.legalTexts[kind] = Object.fromEntries(
          texts.map(([language, value]) => [language, { value, lastModified }]),
        );
        return {};
      },
    );
  }
}
