import "fake-indexeddb/auto";
import dayjs from "dayjs";
import { IDBFactory } from "fake-indexeddb";
import { Dark, Lang } from "quasar";
import english from "quasar/lang/en-US";
import { afterAll, afterEach, vi } from "vitest";
import { type App, type devtools, setDevtoolsHook } from "vue";

/**
 * Test files share processes, as starting one costs more than the tests of a file. Each file has
 * modules of its own, and with them all that the app keeps in them. At its end goes what it has left
 * on the page, in the browser's stores and in packages.
 */
vi.resetModules();
/** The settings of the build, which the app changes for the company that it shows. */
const page = globalThis as { __BUILD__?: object };
const build = page.__BUILD__;
page.__BUILD__ = structuredClone(build);
const [{ appEvents }, { liveData }, { forgetServices }] = await Promise.all([
  import("../app/base/events/app-events"),
  import("../app/base/storage/stored-entry"),
  import("../app/registry"),
]);
const endApps = followApps();
const endTimers = followTimers();
const endListeners = followListeners(window, document, document.body);
const endChannels = followChannels();
const address = location.href;
const { waitFor } = vi;
// Its own limit is a second, which a busy machine reaches.
vi.waitFor = (check, options = 30_000) => waitFor(check, options);

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
  forgetServices();
  appEvents.clear();
  for (const name of Object.keys(liveData)) delete liveData[name];
  localStorage.clear();
});

afterAll(() => {
  vi.unstubAllGlobals();
  page.__BUILD__ = build;
  vi.waitFor = waitFor;
  endApps();
  endTimers();
  endListeners();
  endChannels();
  dayjs.locale("en");
  Lang.set(english as typeof Lang.props);
  Dark.set(false);
  for (const element of [document.documentElement, document.head, document.body]) {
    for (const name of element.getAttributeNames()) element.removeAttribute(name);
    if (element !== document.documentElement) element.replaceChildren();
  }
  // Where a test has said what lies there.
  Reflect.deleteProperty(document, "elementFromPoint");
  history.replaceState(null, "", address);
  sessionStorage.clear();
  indexedDB = new IDBFactory();
});

/** Vue tells its developer tools of every app that comes and goes. */
function followApps(): () => void {
  const apps = new Set<App>();
  const emit = (event: string, app: App) => {
    if (event === "app:init") apps.add(app);
    if (event === "app:unmount") apps.delete(app);
  };
  setDevtoolsHook({ emit } as typeof devtools, {});
  return () => apps.forEach((app) => app.unmount());
}

function followTimers(): () => void {
  const timers: NodeJS.Timeout[] = [];
  const { setTimeout, setInterval } = globalThis;
  const follow =
    (start: (...parameters: never[]) => NodeJS.Timeout) =>
    (...parameters: never[]) => {
      timers.push(start(...parameters));
      return timers.at(-1);
    };
  Object.assign(globalThis, { setTimeout: follow(setTimeout), setInterval: follow(setInterval) });
  return () => {
    timers.forEach(clearTimeout);
    Object.assign(globalThis, { setTimeout, setInterval });
  };
}

/** What one file leaves open would answer the next one. */
function followChannels(): () => void {
  const channels: BroadcastChannel[] = [];
  const { BroadcastChannel } = globalThis;
  globalThis.BroadcastChannel = class extends BroadcastChannel {
    constructor(name: string) {
      super(name);
      channels.push(this);
    }
  };
  return () => {
    channels.forEach((channel) => channel.close());
    globalThis.BroadcastChannel = BroadcastChannel;
  };
}

function followListeners(...targets: EventTarget[]): () => void {
  const ends = targets.map((target) => {
    const { addEventListener } = target;
    const added: Parameters<typeof addEventListener>[] = [];
    target.addEventListener = (...listener) => {
      added.push(listener);
      addEventListener.apply(target, listener);
    };
    return () => {
      for (const listener of added) target.removeEventListener(...listener);
      target.addEventListener = addEventListener;
    };
  });
  return () => ends.forEach((end) => end());
}
