/*
 * Checks what people hear when code that is loaded late is missing. The running page claims to be
 * index-a.js, while fetch answers with a page that names another script or the same one, or fails.
 * A preload error sets off the listener of watchMissingCode, and the titles of the open popups
 * show what came of it.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { inject, provide } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { NotificationFactory } from "./notification.factory";
import { watchMissingCode } from "./replaced-app";

const OFFER = "appconfig.notification.title.browser.app_outdated";
const page = (code: string) => `<script type="module" crossorigin src="./assets/${code}"></script>`;
const titles = () => inject(VlPopupService).popups.map(({ content: { title } }) => String(title));

let served: () => Promise<unknown>;

beforeEach(() => {
  const script = { getAttribute: () => "./assets/index-a.js" };
  vi.spyOn(document, "querySelector").mockReturnValue(script as never);
  served = async () => ({ ok: true, text: async () => page("index-b.js") });
  // Looks up the answer at each call, so a test can still change it after this setup.
  vi.stubGlobal("fetch", () => served());
  provide(VlUpdateService, { isOnline: () => true });
  watchMissingCode();
});

async function missCode(): Promise<void> {
  dispatchEvent(new Event("vite:preloadError"));
  // A timer runs after the promises that are already due, so the check for a new version is
  // through before titles are read.
  await new Promise((done) => setTimeout(done));
}

test("whoever misses code of a replaced version is offered the new one, once for all reasons", async () => {
  await missCode();
  await missCode();
  // Joins the question that is still open instead of asking a second one.
  void inject(NotificationFactory).unexpectedError();
  await missCode();
  expect(titles()).toEqual([OFFER]);

  inject(VlPopupService).popups[0]!.dismiss();
  // The listener offers only once, so a dismissed offer does not return by itself. The wait also
  // lets the closed question be forgotten, without which the next error could not ask again.
  await missCode();
  expect(titles()).toEqual([]);
  void inject(NotificationFactory).unexpectedError();
  await missCode();
  expect(titles()).toEqual([OFFER]);
});

test.each([
  [
    "the same version is served",
    async () => ({ ok: true, text: async () => page("index-a.js") }),
    "common.notification.title.unexpected_error",
  ],
  [
    "there is no answer",
    () => Promise.reject(new TypeError()),
    "common.servererror.notification.title.service_offline",
  ],
])("where %s, code is missing for another reason", async (_, answer, title) => {
  served = answer;
  await missCode();
  // The missing code alone has shown nothing. Only this error speaks, and the answer to the
  // version check chooses its words.
  void inject(NotificationFactory).unexpectedError();
  await missCode();
  expect(titles()).toEqual([title]);
});

test("without a line, that is why something fails", async () => {
  // The line is asked for before missing code is, so this message comes whatever earlier tests
  // have left behind, and without a wait.
  provide(VlUpdateService, { isOnline: () => false });
  void inject(NotificationFactory).unexpectedError();
  expect(titles()).toEqual(["common.servererror.notification.title.offline"]);
});
