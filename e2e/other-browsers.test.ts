import { afterAll, beforeAll, describe, test } from "vitest";
import { DEMO_PASSWORD } from "../demo/password";
import { createDemoBackEnd } from "../demo/server";
import { World } from "../demo/world";
import { findBrowser } from "../tools/find-browser";
import { serveBuild } from "../tools/serve-build";
import { openWindow, type OtherBrowser } from "./other-browsers";

const backEnd = createDemoBackEnd(new World());
let address: string;
let hasLine = true;

beforeAll(async () => {
  backEnd.addHook("onRequest", async ({ raw }) => void (hasLine || raw.destroy()));
  await serveBuild(backEnd);
  address = await backEnd.listen({ port: 0, host: "127.0.0.1" });
});
afterAll(() => backEnd.close());

const inDialog = "(//*[@role='dialog'])[last()]";
const named = (name: string, within = "") =>
  `${within}//*[self::a or self::button][starts-with(normalize-space(), '${name}') or starts-with(@aria-label, '${name}')]`;
const field = "//*[contains(@class, 'composer')]//*[@role='textbox']";

describe.each(["Firefox", "WebKit"] satisfies OtherBrowser[])("%s", (browser) => {
  test.skipIf(!findBrowser(browser))(
    "people sign in, lose the line for a moment, read a post and write a message",
    async () => {
      const page = await openWindow(browser);
      try {
        await page.goto(`${address}/#/switch?showLogin=true`);
        await page.type("//input[@data-autofocus]", "anna@corvane.example");
        await page.type("//input[@type='password']", DEMO_PASSWORD);
        await page.click(named("Log in", inDialog));
        await page.waitFor("//h1[normalize-space()='Start']");

        hasLine = false;
        await page.evaluate("void (location.hash = '#/calendar')");
        await page.click(named("Close", "//*[@role='alertdialog']"));
        hasLine = true;
        await page.evaluate("void (location.hash = '#/calendar')");
        await page.waitFor("//h1[normalize-space()='Calendar']");
        await page.evaluate("void (location.hash = '#/dashboard')");

        await page.click("//a[contains(., 'Forty sensors')]");
        await page.click(named("Close", inDialog));

        await page.evaluate("void (location.hash = '#/group/messages?groupId=g1')");
        await page.type(field, "All here");
        await page.click(named("Send now"));
        await page.waitFor("//*[contains(@class, 'message__text')][contains(., 'All here')]");
      } finally {
        hasLine = true;
        await page.close();
      }
    },
  );
});
