/*
 * Runs the link service against faked ways out and compares what left the app. In the browser,
 * `window.open` and the setter of `location.href` write to `opened`; on a phone, the fake bridge
 * writes to the same list, so one comparison covers targets as well as order. The build target,
 * the system and the bridge are global: tests that need a phone change them, and they are put back
 * after each test.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { warnOnReloadPage } from "@/base/utils/leave-page";
import { Config } from "@/config";
import { installFakeBridge } from "@/device/fake-bridge";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlOpenUrlService } from "./vl-open-url.service";

/** Where the browser was sent, or the phone. */
let opened: string[];

beforeEach(() => {
  opened = [];
  vi.spyOn(window, "open").mockImplementation((url) => {
    opened.push(String(url));
    return null;
  });
  vi.spyOn(location, "href", "set").mockImplementation((url) => void opened.push(url));
});
afterEach(() => {
  Config.IsBuildTargetBrowser = true;
  Config.OS.isAndroid = false;
  delete window.deviceBridge;
});

// The second column is the address that goes out, or undefined where nothing may open. A space in
// a web address becomes `%20`, while one in a telephone address stays.
test.each([
  ["https://a.com/x%20y?r=b%26c", "https://a.com/x%20y?r=b%26c"],
  ["https://a.com/x y", "https://a.com/x%20y"],
  ["https://a.com/100%", "https://a.com/100%"],
  ["mailto:ann@a.com", "mailto:ann@a.com"],
  ["tel:+49 123", "tel:+49 123"],
  ["javascript:alert(1)", undefined],
  [" JavaScript:alert(1)", undefined],
  ["data:text/html,x", undefined],
  ["file:///etc/passwd", undefined],
  ["intent://scan", undefined],
  ["/relative", undefined],
])("%s opens as %s", (address, expected) => {
  // In a browser build the second method hands over to the first, so a permitted address is noted
  // twice.
  inject(VlOpenUrlService).openUrl(address);
  inject(VlOpenUrlService).openUrlInAppBrowser(address);
  expect(opened).toEqual(expected ? [expected, expected] : []);
});

test("what people typed stays one part of an address", async () => {
  const urls = inject(VlOpenUrlService);
  // Unescaped, the `&` would begin another parameter and the `#` would cut off the rest.
  expect(urls.generateGoogleMapsUrl("A & B #1")).toMatch(/\?api=1&query=A%20%26%20B%20%231$/);
  // The `?` and `=` in the recipient are escaped, so `bcc` stays text within the address and adds
  // no second recipient. Only `%40` is turned back into `@`.
  await urls.sendEmailTo({ to: "a@b.com?bcc=c@d.com", subject: "A & B" });
  // The single `\n` goes out as `%0D%0A`, as mail addresses want their line breaks. Parts without
  // text are dropped, so the next mail has neither recipient nor subject.
  await urls.sendEmailTo({ to: "a@b.com", subject: "A", plainBody: "x\ny" });
  await urls.sendEmailTo({ plainBody: "x" });
  expect(opened).toEqual([
    "mailto:a@b.com%3Fbcc%3Dc@d.com?subject=A%20%26%20B",
    "mailto:a@b.com?subject=A&body=x%0D%0Ay",
    "mailto:?body=x",
  ]);
});

test("for a mail nobody is asked whether to leave the page, as with a reload", () => {
  // `dispatchEvent` returns false once a listener has called `preventDefault`, which is how a page
  // has the browser ask.
  const isAsked = () => !dispatchEvent(new Event("beforeunload", { cancelable: true }));
  const asked: boolean[] = [];
  // Takes the place of the setter from `beforeEach` and looks at the very moment of leaving: the
  // warning must be silent just then, and back once `openUrl` has returned.
  vi.spyOn(location, "href", "set").mockImplementation(() => void asked.push(isAsked()));
  const endWarning = warnOnReloadPage();
  inject(VlOpenUrlService).openUrl("mailto:ann@a.com");
  expect([...asked, isAsked()]).toEqual([false, true]);
  endWarning();
});

/** A phone that notes what it is asked to show. */
function usePhone({ canSend = true, hasMailApp = true } = {}): void {
  Config.IsBuildTargetBrowser = false;
  installFakeBridge("ios", {
    browser: {
      // The answer tells `sendEmailTo` whether a program took the address. On false it shows a
      // notification instead.
      openOutside: async (address) => {
        opened.push(`outside ${address}`);
        return hasMailApp;
      },
      openOverApp: async (address) => void opened.push(`over the app ${address}`),
      openForAnswer: async () => undefined,
    },
    email: {
      canSend: async () => canSend,
      compose: async ({ to }) => {
        opened.push(`mail to ${to}`);
        return { isSent: true };
      },
    },
  });
}

test("phones show pages over the app, and say when they are gone", async () => {
  usePhone();
  const urls = inject(VlOpenUrlService);
  appEvents.on("external-view:opened", () => opened.push("opened"));
  appEvents.on("external-view:closed", () => opened.push("closed"));
  urls.openUrlInAppBrowser("https://a.com/b.pdf");
  // `openUrlInAppBrowser` returns nothing to wait for. Without this pause, "closed" could land
  // behind the entries of the next calls.
  await vi.waitFor(() => expect(opened).toContain("closed"));
  // On Android an address containing `.pdf` goes to the system; a mail address does so on either
  // system. Neither emits the events, hence three entries from the first call and one from each of
  // the others.
  Config.OS.isAndroid = true;
  urls.openUrlInAppBrowser("https://a.com/b.pdf");
  urls.openUrlInAppBrowser("mailto:ann@a.com");
  await vi.waitFor(() => expect(opened).toHaveLength(5));
  expect(opened).toEqual([
    "opened",
    "over the app https://a.com/b.pdf",
    "closed",
    "outside https://a.com/b.pdf",
    "outside mailto:ann@a.com",
  ]);
});

// Three ways through `sendEmailTo`: the phone composes the mail and success is told; it cannot,
// but a mail program takes the address and nothing is said; neither works, and a notification says
// so.
test.each([
  { phone: {}, goes: ["mail to ann@a.com"], says: "success" },
  { phone: { canSend: false }, goes: ["outside mailto:ann@a.com"], says: undefined },
  {
    phone: { canSend: false, hasMailApp: false },
    goes: ["outside mailto:ann@a.com"],
    says: "info",
  },
])("a mail from a phone with $phone says $says", async ({ phone, goes, says }) => {
  usePhone(phone);
  const said: string[] = [];
  // Has to come before the service is built, as that fetches its notifications in a field
  // initializer.
  provide(NotificationFactory, {
    success: () => void said.push("success"),
    info: () => void said.push("info"),
  });
  await inject(VlOpenUrlService).sendEmailTo({ to: "ann@a.com" });
  expect(opened).toEqual(goes);
  expect(said).toEqual(says ? [says] : []);
});
