/*
 * Follows links into the app and checks where they end, for people signed in, signed out or
 * without permission. Links arrive as addresses, through the phone's bridge or as tapped
 * notifications. The phone tests replace functions of window.deviceBridge in an init script, which
 * takes effect only with the reload that follows. Server answers that a case needs are faked with
 * routes before the link is opened.
 */
import { expect, test } from "vitest";
import { go, signIn, useApp } from "./app";

const app = useApp();

test.each([
  { link: "#/c?c=ABC123", opens: "Create account" },
  { link: "#/external/invitation/smscode?code=NEW456", opens: "Welcome" },
  { link: "#/c?c=OLD789", opens: "Registration already completed!" },
  { link: "#/c?c=NOPE00", opens: "Wrong code!" },
  { link: "#/p?c=NOPE00", opens: "Wrong code!" },
  { link: "#/external/calendar?eventId=5", opens: "Not signed in" },
  { link: "#/external/form?formId=7", opens: "Not signed in" },
])("signed out, $link opens $opens and leaves no trace", async ({ link, opens }) => {
  const page = await app.visit(link);
  await page.getByRole("heading", { name: opens }).waitFor();
  // The address is read once, so the heading has to be there first. The link's own path and code
  // must be gone from it.
  expect(new URL(page.url()).hash).toMatch(/^#\/public\/start/);
});

test.each([
  { link: "#/external/calendar?eventId=5", leadsTo: /#\/group\/events\?eventId=5/ },
  { link: "#/external/calendar/organisation?entryId=5", leadsTo: /#\/calendar\?.*entryId=5/ },
  { link: "#/external/document-dispatch-inbox", leadsTo: /#\/my-documents/ },
  {
    link: "#/external/target?groupId=g3&eventId=4",
    leadsTo: /#\/group\/events\?groupId=g3&eventId=4/,
  },
  { link: "#/external/form?formId=7", leadsTo: /#\/instance\/t9\/list\?formId=7/ },
])("signed in, $link leads there, at the start and later", async ({ link, leadsTo }) => {
  const page = await app.visitAs("Anna");
  // The link names only the form. The t9 in the expected address comes from this answer, so the
  // app has to ask for the form before it can lead there.
  await page.route("**/flow/v1/form/7", (route) =>
    route.fulfill({ json: { id: "7", templateId: "t9" } }),
  );
  await go(page, link);
  await page.waitForURL(leadsTo);
  // An address that differs only after the # does not load the document again. The detour over a
  // blank page makes the second visit a real start of the app.
  await page.goto("about:blank");
  await page.goto(`${app.address()}/${link}`);
  await page.waitForURL(leadsTo);
});

test("an invitation that needs more than its code does not end in silence", async () => {
  const page = await app.visit();
  // The 401 stands for a code that is not enough by itself. The app has to turn it into a visible
  // error.
  await page.route("**/confirmation/code", (route) => route.fulfill({ status: 401, json: {} }));
  await go(page, "#/c?c=ABC123");
  await page.getByRole("heading", { name: "Uh oh, an error occurred!" }).waitFor();
});

test("a form that is not for the person says so", async () => {
  const page = await app.visitAs("Anna");
  await page.route("**/flow/v1/form/7", (route) => route.fulfill({ status: 400, json: {} }));
  await go(page, "#/external/form?formId=7");
  await page.getByRole("alertdialog", { name: "No access to this entry" }).waitFor();
  await page.waitForURL(/#\/dashboard/);
});

test("whoever opens a link for a new password signs out only when it is right", async () => {
  const page = await app.visitAs("Anna");
  await go(page, "#/p?c=NOPE00");
  await page.getByRole("heading", { name: "Wrong code!" }).waitFor();
  await page.keyboard.press("Escape");
  // A wrong code costs nothing: after Escape the person is back on the dashboard, still signed in.
  await page.waitForURL(/#\/dashboard/);

  await go(page, "#/p?c=KEY246");
  await page.getByRole("alertdialog").getByRole("button", { name: "Sign Out" }).click();
  await page.getByRole("dialog", { name: "Choose new Password" }).waitFor();
  await page.waitForURL(/#\/public\/start/);
  // The stored token must be gone once the right code has been accepted and the sign-out
  // confirmed.
  expect(await page.evaluate(() => localStorage.getItem("vl-auth_token"))).toBeNull();
});

test("an invitation to another company leads there, also for somebody who is signed in", async () => {
  const page = await app.visitAs("Anna");
  await go(page, "#/external/register?code=RYE357&tenantKey=lindqvist");
  // A locator is looked up anew at each use, so this one serves both for the question that is
  // cancelled and for the later one that is confirmed.
  const question = page.getByRole("alertdialog", { name: "Sign out for this link?" });
  await question.getByRole("button", { name: "Cancel" }).click();
  await question.waitFor({ state: "detached" });
  await page.getByRole("heading", { name: "Start", exact: true }).waitFor();
  // The same link once more: having cancelled before must not keep the question from appearing
  // again.
  await go(page, "#/external/register?code=RYE357&tenantKey=lindqvist");
  await question.getByRole("button", { name: "Sign Out" }).click();
  const consent = page.getByRole("alertdialog", { name: "Consent legal documents" });
  await consent.getByRole("link", { name: "Terms of Use" }).click();
  // The terms must be those of the company that invites, although nobody has registered there yet.
  await page.getByText("the app of Lindqvist Bakery").waitFor();
  await page.getByRole("button", { name: "Back" }).click();
  await consent.getByRole("button", { name: "Agree" }).click();
  const dialog = page.getByRole("dialog", { name: "Accept invitation" });
  expect(await dialog.getByLabel("Invitation code").inputValue()).toBe("RYE357");
  const number = dialog.getByLabel("Personnel number");
  // Typed before the terms are opened, so that the last check can tell whether the form survives
  // the detour. The first return is by the app's button, the second by the browser's own way back.
  await number.fill("10007");
  await dialog.getByRole("link", { name: "Terms of Use" }).click();
  await page.getByRole("button", { name: "Back" }).click();
  await dialog.getByRole("link", { name: "Terms of Use" }).click();
  await page.getByText("the app of Lindqvist Bakery").waitFor();
  await page.goBack();
  await expect.poll(() => page.getByText("the app of Lindqvist Bakery").count()).toBe(0);
  expect(await number.inputValue()).toBe("10007");
});

test("a link that led nowhere without a connection leads there when it is followed again", async () => {
  const page = await app.visitAs("Anna");
  await page.context().setOffline(true);
  await go(page, "#/links");
  await page.getByRole("alertdialog", { name: "Offline!" }).getByRole("button").click();
  await page.context().setOffline(false);
  // The link is the same as the one that failed. Remembering it as already visited would make the
  // app ignore it.
  await go(page, "#/links");
  await page.getByRole("heading", { name: "Links", level: 1 }).waitFor();

  await page.goBack();
  // A single step back must reach the start page, so the failed attempt may not remain as a place
  // in between.
  await page.getByRole("heading", { name: "Start", level: 1 }).waitFor();
});

test("a phone hands links to the app, also the one that starts it", async () => {
  const page = await app.visitAs("Anna", { width: 360, phone: "ios" });
  // Runs inside the page. The app hands its listener to the bridge, which calls it at once with
  // the link that started the app; later links arrive as "link" events on the document, so the
  // test can send them when it likes.
  const openLater = () => {
    window.deviceBridge!.app.onOpenLink = (listener) => {
      listener("corvane://calendar?eventId=5");
      document.addEventListener("link", (event) => listener((event as CustomEvent).detail));
    };
  };
  await page.addInitScript(openLater);
  await page.reload();
  await page.waitForURL(/#\/group\/events\?eventId=5/);
  // Plays the phone: it turns a place into a full web address and passes it on as the detail of
  // such an event.
  const open = (place: string) =>
    page.evaluate((detail) => {
      document.dispatchEvent(new CustomEvent("link", { detail }));
    }, `https://app.corvane.example/#${place}`);
  await open("/external/document-dispatch-inbox");
  await page.waitForURL(/#\/my-documents/);

  // Links lead over the first screen, where the person may be already.
  await open("/dashboard");
  await page.waitForURL(/#\/dashboard/);
  await open("/p?c=NOPE00");
  await page.getByRole("heading", { name: "Wrong code!" }).waitFor();
});

test("a phone opens pages by their links, but none that are not for the person, and goes back", async () => {
  const page = await app.visitAs("Anna", { width: 360, phone: "android" });
  await page.addInitScript(() => {
    window.deviceBridge!.autoStart.hasSetting = async () => false;
    window.deviceBridge!.app.onOpenLink = (listener) => {
      listener("https://app.corvane.example/#/group/messages?groupId=g1");
      document.addEventListener("link", (event) => listener((event as CustomEvent).detail));
    };
    // Ties the phone's back button to a document event, which the test can raise itself.
    window.deviceBridge!.app.onBackButton = (listener) =>
      document.addEventListener("backbutton", listener);
  });
  await page.reload();
  await page.waitForURL(/#\/group\/messages\?groupId=g1/);
  const open = (place: string) =>
    page.evaluate((detail) => {
      document.dispatchEvent(new CustomEvent("link", { detail }));
    }, `https://app.corvane.example/#${place}`);
  await open("/tasks/all");
  await page.waitForURL(/#\/tasks\/all/);
  // The start link and the one after it are both places on the way, so the button leads from the
  // tasks to the group again.
  await page.evaluate(() => document.dispatchEvent(new Event("backbutton")));
  await page.waitForURL(/#\/group\/messages\?groupId=g1/);

  // This person may not enter the administration and must end on the dashboard. The token is
  // checked afterwards, because being turned away must not sign anybody out.
  await open("/app-admin/dashboard");
  await page.waitForURL(/#\/dashboard/);
  await page.getByRole("heading", { name: "Start", exact: true }).waitFor();
  expect(await page.evaluate(() => localStorage.getItem("vl-auth_token"))).not.toBeNull();
});

test("a post that is open calls nobody back who taps a notification", async () => {
  const page = await app.visitAs("Anna", { width: 360, phone: "ios" });
  await page.addInitScript(() => {
    window.deviceBridge!.push.onMessage = (listener) =>
      document.addEventListener("tap", (event) => listener((event as CustomEvent).detail));
  });
  await page.reload();
  // The mark for a tapped notification is set after the spread, so it holds whatever the data say.
  const tap = (about: object) =>
    page.evaluate(
      (detail) => {
        document.dispatchEvent(new CustomEvent("tap", { detail }));
      },
      { ...about, userHasClickedPushNotification: true },
    );
  // The number in the title's id tells one dialog from the next. Waiting for 1 and then 2 proves
  // that a new dialog has opened, where the post's own title would also match the old one.
  const dialog = (count: number) => page.locator(`[aria-labelledby="dialog-title-${count}"]`);
  await page.locator('a[href*="articleId=a1"]').first().click();
  await dialog(0).waitFor();
  // One about the same post opens it anew, also from its own address.
  for (const opened of [1, 2]) {
    await tap({ channelId: "c1", articleId: "a1" });
    await dialog(opened).waitFor();
    await page.waitForURL(/#\/content\/c1\?articleId=a1/);
  }
  // The post is still open when this tap comes. Closing it must not step back over the address of
  // the group.
  await tap({ groupId: "g1" });
  await page.locator(".composer").waitFor();
  expect(page.url()).toContain("#/group/messages?groupId=g1");
});

test.each([
  { link: "#/tasks/all", leadsTo: /#\/tasks\/all/ },
  { link: "#/external/target?groupId=g1", leadsTo: /#\/group\/messages\?groupId=g1/ },
])("whoever has to sign in first comes to $link afterwards", async ({ link, leadsTo }) => {
  const page = await app.visit(link);
  // The link's target has to outlast this message and the whole sign-in, as it is not opened a
  // second time.
  await page.getByRole("alertdialog").getByRole("button", { name: "Close" }).click();
  await page.getByRole("button", { name: "Sign in" }).click();
  await page.getByRole("dialog").getByRole("button", { name: "Log in" }).click();
  await signIn(page, "anna@corvane.example");
  await page.waitForURL(leadsTo);
});

test.each([
  { push: { groupId: "g1" }, leadsTo: /#\/group\/messages\?groupId=g1/ },
  { push: { taskContainerId: "l1", taskId: "t1" }, leadsTo: /#\/tasks\/all/ },
])("signed out, a tap on the notification $push asks for the sign-in first", async (row) => {
  const page = await app.visit("", { width: 360, phone: "ios" });
  // The notification is handed over as an argument, because the function runs in the page and
  // cannot see the test's variables.
  await page.addInitScript((push) => {
    window.deviceBridge!.push.onMessage = (listener) => {
      // The last one counts.
      for (const tapped of [{ groupId: "g2" }, push]) {
        listener({ ...tapped, userHasClickedPushNotification: true });
      }
    };
  }, row.push);
  await page.reload();
  const message = page.getByRole("alertdialog", { name: "Not signed in" });
  await message.getByRole("button", { name: "Close" }).click();
  await page.getByRole("dialog").getByRole("button", { name: "Log in" }).click();
  await signIn(page, "anna@corvane.example");
  await page.waitForURL(row.leadsTo);
});
