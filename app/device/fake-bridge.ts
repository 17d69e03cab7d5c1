/*
 * Stands in for the phone in tests. It puts an object at `window.deviceBridge` whose facilities
 * mostly either add a line to a shared list or answer a fixed value, and hands back the other
 * side, through which a test plays the user. The two sides meet in the variables of one call: the
 * list, the state of the keyboard and the listeners that the app has registered. A listener has to
 * be registered before the test acts, or the act reaches an empty function.
 */
import type { DeviceBridge } from "./bridge";
import type { PushPayload } from "./push";

/** The phone of a test: it writes down what it is told, and its user does what the test says. */
export interface FakePhone {
  told: string[];
  pressBack(): void;
  openKeyboard(height: number): void;
  closeKeyboard(): void;
  openLink(link: string): void;
  push(payload: PushPayload): void;
}

/**
 * Puts a phone into the page. The changes overlay single facilities. Everything stands in this one
 * function, so that a browser test can run it in its page.
 */
export function installFakeBridge(
  platform: DeviceBridge["platform"],
  changes: Partial<DeviceBridge> = {},
): FakePhone {
  const told: string[] = [];
  const note =
    (what: string) =>
    (...values: unknown[]) => {
      // The text comes first and the values follow, parted by blanks: `vibrate(100)` leaves
      // "vibrate 100". A value that is undefined still gets its blank, so sharing "Hi" without a
      // file leaves "share Hi " with a blank at the end.
      told.push([what, ...values].join(" "));
    };
  const keyboard = { isVisible: false, willShow: (_height: number) => {}, willHide: () => {} };
  let backListener = () => {};
  let linkListener = (_link: string) => {};
  let pushListener = (_payload: PushPayload) => {};

  const phone = {
    told,
    // The arrow looks up the listener when the button is pressed. Handing over `backListener`
    // itself would keep the empty function of the start.
    pressBack: () => backListener(),
    openLink: (link: string) => linkListener(link),
    push: (payload: PushPayload) => pushListener(payload),
    openKeyboard(height: number) {
      // The state changes before the listener is called, so a listener that asks `isVisible`
      // already gets the new answer. Closing keeps the same order.
      keyboard.isVisible = true;
      keyboard.willShow(height);
    },
    closeKeyboard() {
      keyboard.isVisible = false;
      keyboard.willHide();
    },
  };

  // The changes are spread last and one level deep: a changed `push` replaces the whole facility,
  // with its `onMessage`, and the phone's `push()` then no longer reaches the app unless the
  // change sees to it.
  window.deviceBridge = {
    platform,
    ready: Promise.resolve(),
    facts: { osVersion: "9", model: "Test" },
    app: {
      getVersionNumber: async () => "3.27.35",
      getVersionCode: async () => "327035",
      onBackButton: (listener) => (backListener = listener),
      moveToBackground: async () => note("move to background")(),
      onOpenLink: (listener) => (linkListener = listener),
    },
    oldStorage: { getAll: async () => ({}), clear: async () => note("clear old storage")() },
    screen: { hideSplash: note("hide splash"), leaveFullScreen: note("leave full screen") },
    statusBar: {
      show: note("show status bar"),
      hide: note("hide status bar"),
      setBackgroundColor: note("color status bar"),
      setLightContent: note("light status bar"),
    },
    keyboard: {
      // A getter, because a plain property would copy the false of the start and never follow the
      // keyboard.
      get isVisible() {
        return keyboard.isVisible;
      },
      show: note("show keyboard"),
      hide: () => {
        note("hide keyboard")();
        // Hiding also closes, so the app hears `willHide`. Showing is only written down; the
        // keyboard opens when the test calls `openKeyboard`.
        phone.closeKeyboard();
      },
      setAccessoryBar: note("accessory bar"),
      setDark: note("dark keyboard"),
      onWillShow: (listener) => (keyboard.willShow = listener),
      onWillHide: (listener) => (keyboard.willHide = listener),
    },
    permissions: { has: async () => false, request: async () => true },
    biometrics: {
      getKind: async () => "face",
      check: async () => {
        note("check the owner")();
        return true;
      },
    },
    autoStart: { hasSetting: async () => true, openSetting: note("open auto-start") },
    push: {
      register: async () => ({ deviceId: "phone", token: "push token" }),
      unregister: async () => note("unregister")(),
      onMessage: (listener) => (pushListener = listener),
      clear: async (notId) => note("clear")(notId),
      setBadge: async (count) => note("badge")(count),
      finish: async (notId) => note("finish")(notId),
    },
    browser: {
      openOutside: async (address) => {
        note("open")(address);
        return true;
      },
      openOverApp: async (address) => note("open over the app")(address),
      openForAnswer: async (address) => {
        note("ask over the app")(address);
        return undefined;
      },
    },
    vibration: { tick: note("tick"), vibrate: note("vibrate") },
    sounds: { play: note("play") },
    clipboard: { copy: async (text) => note("copy")(text) },
    camera: { isAllowed: async () => true, take: async () => undefined },
    microphone: {
      start: async () => {
        note("record")();
        // Whatever is not "not permitted" lets `recordOnDevice` go on.
        return "recording";
      },
      stop: async () => {
        note("stop recording")();
        return { name: "recording.m4a", dataUrl: "data:audio/mp4;base64,AAAA" };
      },
    },
    scanner: { scanQrCode: async () => undefined },
    calendar: {
      isAllowed: async () => true,
      list: async () => [
        { id: "home", name: "Home" },
        { id: "birthdays", name: "Birthdays", type: "Birthday" },
      ],
      find: async () => [],
      create: async (calendarId, { title }) => note("save date")(calendarId, title),
      change: async (id, { title }) => note("change date")(id, title),
      // Written in UTC, so the line does not depend on the time zone of the machine.
      open: (date) => note("open calendar")(date.toISOString()),
    },
    contacts: { save: async () => "saved" },
    photos: { save: async () => "saved" },
    email: { canSend: async () => true, compose: async () => ({ isSent: true }) },
    sharing: {
      share: async ({ text, file }) => note("share")(text, file?.name),
      canShareWith: async () => true,
      shareWith: async (app, { text, link }) => note("share with")(app, text, link),
    },
    storeRating: {
      ask: async () => false,
      openStore: async ({ appleId }) => note("open store")(appleId),
    },
    documents: {
      open: async ({ name }) => note("open document")(name),
      openKept: async () => false,
      deleteAll: async () => note("delete documents")(),
    },
    ...changes,
  };
  return phone;
}
