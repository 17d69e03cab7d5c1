/*
 * Opens Firefox through puppeteer, or WebKit through its WebDriver, and gives both the same small
 * set of commands. For WebKit it starts a virtual screen and the driver as processes, opens a
 * session by HTTP, and turns each command into a request. Whoever opens a window must close it, as
 * that ends the browser and, for WebKit, both processes as well.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { createServer } from "node:net";
import { createInterface } from "node:readline";
import { launch } from "puppeteer-core";
import { type BrowserName, findBrowser } from "../tools/find-browser";

/** A window of a browser that playwright can't drive. Elements are named by XPath, and waited for. */
export interface OtherWindow {
  goto(url: string): Promise<unknown>;
  evaluate<T>(script: string): Promise<T>;
  waitFor(element: string): Promise<unknown>;
  click(element: string): Promise<unknown>;
  type(element: string, text: string): Promise<unknown>;
  chooseFile(input: string, path: string): Promise<unknown>;
  close(): Promise<unknown>;
}

export type OtherBrowser = Exclude<BrowserName, "Chromium">;

/** A busy machine never reaches it. */
const LONGEST_WAIT = 60_000;

export const openWindow = (browser: OtherBrowser): Promise<OtherWindow> =>
  browser === "Firefox" ? openFirefox() : openWebKit();

async function openFirefox(): Promise<OtherWindow> {
  const browser = await launch({ browser: "firefox", executablePath: findBrowser("Firefox") });
  const page = await browser.newPage();
  page.setDefaultTimeout(LONGEST_WAIT);
  await page.setViewport({ width: 1280, height: 800 });
  // Waits up to the default timeout set above, and throws after that. It could give null only when
  // waiting for something to disappear.
  const find = async (element: string) => (await page.waitForSelector(`xpath/${element}`))!;
  return {
    goto: (url) => page.goto(url),
    evaluate: <T>(script: string) => page.evaluate(script) as Promise<T>,
    waitFor: find,
    click: (element) => page.locator(`xpath/${element}`).click(),
    type: async (element, text) => (await find(element)).type(text),
    async chooseFile(input, path) {
      const chooser = await page.waitForSelector(`xpath/${input}`);
      // An XPath tells the types nothing about the element, but uploadFile exists only for an
      // input.
      await (chooser as Awaited<ReturnType<typeof page.$<"input">>>)!.uploadFile(path);
    },
    close: () => browser.close(),
  };
}

/** In the answers of WebKit's driver, what stands before the id of an element. */
const ELEMENT = "element-6066-11e4-a52e-4f735466cecf";

/** The engine of iPhones and Safari, on a screen that nobody sees. */
async function openWebKit(): Promise<OtherWindow> {
  // Told to write to descriptor 1, Xvfb picks a free display itself and prints its number. If it
  // prints 5, the driver gets DISPLAY ":5".
  const screen = spawn("Xvfb", ["-displayfd", "1", "-screen", "0", "1280x800x24"], {
    stdio: ["ignore", "pipe", "ignore"],
  });
  const [display] = (await once(createInterface(screen.stdout), "line")) as [string];
  const port = await freePort();
  const driver = spawn("WebKitWebDriver", [`--port=${port}`], {
    env: { ...process.env, DISPLAY: `:${display}`, NO_AT_BRIDGE: "1" },
    stdio: "ignore",
  });
  const end = () => {
    driver.kill();
    screen.kill();
  };
  const root = `http://127.0.0.1:${port}`;
  // fetch rejects as long as nobody listens on the port, so this asks again until the driver
  // answers.
  while (!(await fetch(`${root}/status`).catch(() => undefined))) await pause();
  // The driver itself waits this long for an element before it reports that there is none.
  const capabilities = { alwaysMatch: { timeouts: { implicit: LONGEST_WAIT } } };
  const { sessionId } = await ask<{ sessionId: string }>("POST", `${root}/session`, {
    capabilities,
  }).catch((error) => {
    // Without a session the caller gets no window to close, so the processes have to be ended
    // here.
    end();
    throw error;
  });
  const session = `${root}/session/${sessionId}`;
  // Commands without parameters still send an empty JSON object, which WebDriver requires of a
  // POST.
  const post = <T>(command: string, body = {}) => ask<T>("POST", `${session}/${command}`, body);
  const find = (value: string) =>
    patiently(async () => {
      const element = await post<Record<string, string>>("element", { using: "xpath", value });
      // Gives the beginning of a command's path, to which the callers add "/click" or "/value".
      return `element/${element[ELEMENT]}`;
    });
  const type = async (element: string, text: string) =>
    post(`${await find(element)}/value`, { text });
  return {
    goto: (url) => post("url", { url }),
    evaluate: (script) => post("execute/sync", { script: `return ${script}`, args: [] }),
    waitFor: find,
    // Looks the element up anew on each try, because the id of one that has been redrawn is no
    // longer valid.
    click: (element) => patiently(async () => post(`${await find(element)}/click`)),
    type,
    chooseFile: type,
    async close() {
      // The session is ended first, while the driver is still there to answer.
      await ask("DELETE", session);
      end();
    },
  };
}

/** Something may still move over an element, or be drawn anew. */
async function patiently<T>(command: () => Promise<T>, start = Date.now()): Promise<T> {
  try {
    return await command();
  } catch (error) {
    // The start is passed on from try to try, so the limit holds for them together: a failure
    // after 59 seconds is tried again, one after 61 is thrown.
    if (Date.now() - start > LONGEST_WAIT) throw error;
    await pause();
    return patiently(command, start);
  }
}

async function ask<T>(method: string, address: string, body?: object): Promise<T> {
  const answer = await fetch(address, { method, body: body && JSON.stringify(body) });
  const { value } = (await answer.json()) as { value: T & { error?: string } };
  // WebDriver puts errors under value too, so the body is read before the status is checked.
  if (!answer.ok) throw new Error(`WebKit: ${value.error}`);
  return value;
}

async function freePort(): Promise<number> {
  // Listens on port 0 just to learn a number that the system has free, and gives it up again for
  // the driver.
  const server = createServer().listen(0, "127.0.0.1");
  await once(server, "listening");
  const { port } = server.address() as { port: number };
  server.close();
  return port;
}

const pause = () => new Promise((resolve) => setTimeout(resolve, 100));
