/*
 * Checks the policy as a browser would read it, directive by directive, for settings with known
 * hosts.
 */
import { expect, test } from "vitest";
import { readBuildSettings } from "./build-settings";
import { contentSecurityPolicy } from "./content-security-policy";

test("the page may talk to the hosts of its build, and runs no code from elsewhere", () => {
  // Without a settings file the reader hands out the imported object itself, so changes are made
  // to a copy.
  const settings = structuredClone(readBuildSettings());
  settings.ENV.baseurl = "https://api.corvane.example:443";
  settings.ENV.baseurlMessagesWebsocket = "wss://chat.corvane.example:443/";
  settings.BASE_CONFIG.settings.outsideScriptHosts = ["maps.example"];
  const policy = contentSecurityPolicy("<script>start()</script>", settings);
  // The captured rest stays in the split: "a b c" gives "a", "b c" and an empty string, which
  // fromEntries ignores.
  const directives = Object.fromEntries(
    policy.split("; ").map((directive) => directive.split(/ (.*)/)),
  );
  expect(directives["script-src"]).toMatch(/^'self' 'sha256-\S+' https:\/\/maps\.example$/);
  expect(directives["connect-src"].split(" ")).toEqual(
    expect.arrayContaining(["https://api.corvane.example", "wss://chat.corvane.example"]),
  );
});
