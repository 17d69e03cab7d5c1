/*
 * Checks what toOauth2Settings sends for a company without any directory settings, and for one
 * whose languages are taken away one after the other.
 */
import { expect, test } from "vitest";
import { directoryOf, toOauth2Settings } from "./directory-settings";

const COMPANY = { appKey: "corvane", tenantKey: "corvane" };

test("what nobody has typed is not sent, so that the back end keeps its secret", () => {
  const directory = directoryOf(COMPANY);
  const sent = toOauth2Settings(directory, directory);
  expect(sent).toMatchObject({ cloud: "global", tenantId: "", mappingAdmin: "" });
  expect([sent.clientSecret, sent.languages]).toEqual([undefined, undefined]);
});

test("a language is there without labels, too, and goes with both of them", () => {
  const labels = { defaultLoginLabel: "Guests", outboundLoginLabel: "" };
  const none = { defaultLoginLabel: "", outboundLoginLabel: "" };
  const company = { ...COMPANY, outboundAuthenticationLanguages: { en: labels, de: none } };
  // Two separate calls, because the deletions below change the records in directory, while present
  // has to keep both languages.
  const [directory, present] = [directoryOf(company), directoryOf(company)];
  const sent = () => toOauth2Settings(directory, present).languages;
  expect(sent()).toEqual({ en: labels, de: none });
  for (const language of ["de", "en"]) {
    delete directory.defaultLoginLabel[language];
    delete directory.outboundLoginLabel[language];
    // Once the last language is gone, an empty object is expected and not undefined, because
    // present still has languages.
    expect(sent()).toEqual(language === "de" ? { en: labels } : {});
  }
});
