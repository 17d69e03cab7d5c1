/*
 * Takes one long walk through the app in Firefox and in WebKit, against a demo back end that also
 * serves the built app. Both browsers are driven through the same window interface, with elements
 * named by XPath. They share one server and the switch hasLine, with which the test cuts the
 * connection and restores it.
 */
import { fileURLToPath } from "node:url";
import { afterAll, beforeAll, describe, test } from "vitest";
import { DEMO_PASSWORD } from "../demo/password";
import { createDemoBackEnd } from "../demo/server";
import { World } from "../demo/world";
import { findBrowser } from "../tools/find-browser";
import { serveBuild } from "../tools/serve-build";
import { openWindow, type OtherBrowser } from "./other-browsers";

const PICTURE = fileURLToPath(new URL("../public/images/logo.png", import.meta.url));

const backEnd = createDemoBackEnd(new World());
let address: string;
let hasLine = true;

beforeAll(async () => {
  // While hasLine is false, the socket is destroyed before any answer, which the browser sees as a
  // lost connection.
  backEnd.addHook("onRequest", async ({ raw }) => void (hasLine || raw.destroy()));
  await serveBuild(backEnd);
  // Port 0 lets the system choose a free one, so the address is known only now, and tests must
  // read it while they run.
  address = await backEnd.listen({ port: 0, host: "127.0.0.1" });
});
afterAll(() => backEnd.close());

/**
 * With several dialogs open, this takes the last one in the document.
 */
const inDialog = "(//*[@role='dialog'])[last()]";
/**
 * Finds links and buttons by the beginning of their text or label; one that is disabled is not
 * found until it is enabled. The name goes between single quotes, so it must not contain one
 * itself.
 */
const named = (name: string, within = "") =>
  `${within}//*[self::a or self::button][not(@disabled)][starts-with(normalize-space(), '${name}') or starts-with(@aria-label, '${name}')]`;
const composer = "//*[@class='composer']";

describe.each(["Firefox", "WebKit"] satisfies OtherBrowser[])("%s", (browser) => {
  test.skipIf(!findBrowser(browser))(
    "people sign in, lose the line for a moment, read a post and send a picture",
    async () => {
      const page = await openWindow(browser);
      try {
        await page.goto(`${address}/#/switch?showLogin=true`);
        await page.type("//input[@data-autofocus]", "anna@corvane.example");
        await page.type("//input[@type='password']", DEMO_PASSWORD);
        await page.click(named("Log in", inDialog));
        await page.waitFor("//h1[normalize-space()='Start']");

        hasLine = false;
        // The script must be a single expression, since WebKit's window puts a return before it;
        // void keeps the assigned value from being sent back.
        await page.evaluate("void (location.hash = '#/calendar')");
        await page.click(named("Close", "//*[@role='alertdialog']"));
        hasLine = true;
        await page.evaluate("void (location.hash = '#/calendar')");
        await page.waitFor("//h1[normalize-space()='Calendar']");
        await page.evaluate("void (location.hash = '#/dashboard')");

        await page.click("//a[contains(., 'Forty sensors')]");
        await page.click(named("Close", inDialog));
        // Closing leads a step back, which must not call back whoever goes on in the same moment.
        await page.evaluate("void (location.hash = '#/group/messages?groupId=g1')");
        const text = `A picture from ${browser}`;
        await page.type(`${composer}//*[@role='textbox']`, text);
        // The chooser of the system would cover the screen, and no test can press in it.
        await page.evaluate("void (HTMLInputElement.prototype.click = () => {})");
        await page.click(named("Attach document"));
        await page.click(named("Select files"));
        await new Promise((done) => setTimeout(done, 3000));
        await page.chooseFile("//input[@type='file']", PICTURE);
        await page.click(named("Done", inDialog));
        await page.waitFor(`${composer}//img`);
        await page.click(named("Send now"));
        await page.waitFor(`//article[contains(., '${text}')]//*[@aria-label='Image']/img`);
      } finally {
        // A failure while the line is cut would otherwise leave the next browser without a server.
        hasLine = true;
        await page.close();
      }
    },
  );
});
