import { expect, test } from "vitest";
import { directoryOf, toOauth2Settings } from "./directory-settings";

const COMPANY = { appKey: "corvane", tenantKey: "corvane" };

test("what nobody has typed is not sent, so that the back end keeps its secret", () => {
  const sent = toOauth2Settings(directoryOf(COMPANY));
  expect(sent).toMatchObject({ cloud: "global", tenantId: "", mappingAdmin: "" });
  expect([sent.clientSecret, sent.languages]).toEqual([undefined, undefined]);
});

test("a language goes with both of its labels", () => {
  const labels = { defaultLoginLabel: "Guests", outboundLoginLabel: "" };
  const company = { ...COMPANY, outboundAuthenticationLanguages: { en: labels, de: labels } };
  const directory = directoryOf(company);
  expect(toOauth2Settings(directory).languages).toEqual({ en: labels, de: labels });
  delete directory.defaultLoginLabel.de;
  delete directory.outboundLoginLabel.de;
  expect(toOauth2Settings(directory).languages).toEqual({ en: labels });
});
