/*
 * Runs the app's own code for editing settings against the demo back end and checks that what is
 * saved comes back. Loading and saving go through ask, which sends requests into the server with
 * the token of a chosen user. One world serves all tests, so a saved setting stays for the tests
 * after it. The other tests check who may save, and that the calls of a module are refused once it
 * is off.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { TenantDataService } from "@/base/tenant/tenant-data.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { EditedSettings, settingsOf } from "@/common/administration/edited-settings";
import { saveCompany } from "@/common/administration/save-settings";
import { readSetting, type Setting, writeSetting } from "@/common/administration/setting";
import { SETTINGS } from "@/components/appadminrealm/appconfiguration/settings";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { createDemoBackEnd } from "../server";
import { makeToken } from "../token";
import { World } from "../world";

const world = new World();
const backEnd = createDemoBackEnd(world);

/**
 * Injects the request without opening a port. The body is parsed as JSON, so an answer of another
 * kind makes this throw.
 */
async function ask(userId: string, method: "GET" | "PUT", path: string, payload?: object) {
  const headers = { "x-auth-token": makeToken(world.user(userId)!, world) };
  const url = `/service/tenant/v1/config/${path}`;
  const answer = await backEnd.inject({ method, url, headers, payload });
  return { status: answer.statusCode, body: answer.json() };
}

const load = async (): Promise<TenantProperties> =>
  (await ask("u1", "GET", "app/search?appKey=corvane&tenantKey=corvane")).body;

/**
 * The record as it was before the first test, loaded once and kept, so that a later test can
 * compare with it.
 */
let first: TenantProperties | undefined;

beforeEach(async () => {
  first ??= await load();
  provide(TenantDataService, { getTenantPropertiesFromServerViaTenantKey: load });
  provide(TenantConfigurationService, {
    getTenantProperties: () => first!,
    saveTenantProperties: async (record) => (await ask("u1", "PUT", "app", record)).body,
  });
  provide(NotificationFactory, { showWithSpinner: vi.fn(), success: vi.fn() });
  provide(ServerErrorService, { told: (_text, answer) => answer });
});

/** Something else than nothing. */
function sampleOf(setting: Setting<TenantProperties>): unknown {
  // A switch may store other values than true and false. The one that differs from the setting's
  // nothing is taken: where nothing is true, the sample is false.
  if (setting.control === "switch") {
    const { on = true, off = false } = setting;
    return on === setting.none ? off : on;
  }
  // Takes the last choice but one, so the list needs at least two.
  if (setting.control === "choice") return setting.choices(setting.none).at(-2)!.value;
  if (setting.control === "several") return [setting.options[0]!.value];
  return setting.control === "number" ? 50 : "https://a.example";
}

test.each(settingsOf(SETTINGS).map((setting) => ({ name: setting.label, setting })))(
  "$name is saved, and put back to nothing",
  async ({ setting }) => {
    const sample = sampleOf(setting);
    // The second round shows that a value can also be cleared again.
    for (const value of [sample, setting.none]) {
      // Loaded anew in each round, since an edit has to start from what the round before has
      // saved.
      const present = await load();
      // A part needs the record to which it belongs.
      if (setting.part) present.biometricLock ??= {};
      const edited = new EditedSettings(present, SETTINGS);
      writeSetting(setting, edited.draft, value);
      await saveCompany(edited);
      // Reads from the back end and not from the draft, so that only a value that was really
      // stored passes.
      expect(readSetting(setting, await load())).toEqual(value);
    }
  },
);

test("only administrators save settings, and what a page does not know stays", async () => {
  for (const member of ["u2", "u3"]) {
    expect((await ask(member, "PUT", "app", { title: "Mine" })).status).toBe(403);
  }
  const { tenantConfigProfileFieldResponseList, title } = await load();
  expect(title).not.toBe("Mine");
  expect(tenantConfigProfileFieldResponseList).toEqual(first!.tenantConfigProfileFieldResponseList);
});

test.each([
  ["task/v1/tag", ["taskEnabled"]],
  ["content/v1/calendar", ["calendarEnabled"]],
  ["content/v1/mapview", ["mapEnabled"]],
  ["flow/v1/template", ["formEnabled", "campaignEnabled", "surveyEnabled"]],
  ["flow/v1/dispatch/definition", ["documentDispatchEnabled"]],
  ["group/v1", ["groupEnabled", "rapidGroupEnabled"]],
])("%s is gone for all who are signed in once %s is off", async (path, modules) => {
  const askForModule = async () => {
    const headers = { "x-auth-token": makeToken(world.user("u3")!, world) };
    return (await backEnd.inject({ url: `/service/${path}`, headers })).statusCode;
  };
  // One module that is on is enough for the path to answer. For flow/v1/template that holds with
  // three, two and one left, and only after the third is off comes 410.
  for (const module of modules) {
    expect(await askForModule()).toBe(200);
    // The whole record goes along, because the back end replaces the old one by what it gets.
    await ask("u1", "PUT", "app", { ...(await load()), [module]: false });
  }
  expect(await askForModule()).toBe(410);
});
