/*
 * Plays the far end of the connection for MessagesWebsocketService, with fake timers in place of
 * waiting. The fakes are set before the service is injected, because its constructor already
 * registers for resuming. Each new socket joins a static list: its length counts the tries, and
 * its last entry is the current line. The tests then accept, cut or feed that line by hand and
 * check status, tries and delivered messages.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { UserService } from "@/base/session/user.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { Config } from "@/config";
import { inject, provide } from "@/registry";
import { MessagesWebsocketService } from "./messages-websocket.service";

/** The other end of the line. */
class FakeSocket {
  static all: FakeSocket[] = [];
  /**
   * 1 is OPEN and 3 is CLOSED in the WebSocket standard. The loop in the first test goes by this,
   * so that it closes a socket only once.
   */
  readyState = 1;
  onopen?: () => void;
  onclose?: (event: object) => void;
  onmessage?: (event: { data: string }) => void;
  readonly sent: string[] = [];

  constructor() {
    FakeSocket.all.push(this);
  }
  send(data: string): void {
    this.sent.push(data);
  }
  close(): void {
    this.readyState = 3;
    this.onclose?.({ wasClean: true });
  }
  accept(): void {
    this.onopen?.();
    // A STOMP frame: command, headers, a blank line and a closing NUL. With heart-beat:0,0 this
    // end promises no heartbeats, so a quiet minute does not cut the line.
    this.onmessage?.({ data: "CONNECTED\nversion:1.2\nheart-beat:0,0\n\n\0" });
  }
}

let resume: () => void;
beforeEach(() => {
  vi.useFakeTimers();
  FakeSocket.all = [];
  vi.stubGlobal("WebSocket", FakeSocket);
  provide(UserService, { getToken: () => "token" });
  provide(VlUpdateService, {
    onResumeOrOnline: (listener) => {
      resume = () => void listener(undefined as never);
      return () => undefined;
    },
  });
});
afterEach(() => vi.useRealTimers());

const sockets = () => FakeSocket.all.length;
const last = () => FakeSocket.all.at(-1)!;

test("a line that was cut is there again at once, and asked for with patience where it stays away", async () => {
  const onConnected = vi.fn();
  const service = inject(MessagesWebsocketService);
  service.connectToGroup({ groupId: "g1", onMessage: () => undefined, onConnected });
  // The client opens its socket asynchronously; advancing by nothing lets the pending promises
  // run.
  await vi.advanceTimersByTimeAsync(0);
  last().accept();
  expect([service.status, onConnected.mock.calls.length]).toEqual(["connected", 1]);
  expect(last().sent.at(-1)).toContain("service.message.v1.group.g1.messages");

  await vi.advanceTimersByTimeAsync(60_000);
  last().close();
  expect(service.status).toBe("connecting");
  // At the first cut closedAt is still -Infinity, so the next try is due after QUICK, 100 ms.
  await vi.advanceTimersByTimeAsync(200);
  expect(sockets()).toBe(2);

  // The next cut follows after 200 ms, less than PATIENT, so the service waits 5000 ms. Later cuts
  // come 5000 ms apart, which is not more than PATIENT either: about twelve tries fit into the
  // minute.
  for (let second = 0; second < 60; second++) {
    if (last().readyState === 1) last().close();
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect(sockets()).toBeGreaterThan(8);
  expect(sockets()).toBeLessThan(15);

  // Whoever wakes the phone does not wait.
  last().close();
  const before = sockets();
  // Resuming only acts while a next try is pending, hence the cut just before.
  resume();
  await vi.advanceTimersByTimeAsync(0);
  expect(sockets()).toBe(before + 1);
  last().accept();
  expect([service.status, onConnected.mock.calls.length]).toEqual(["connected", 2]);

  service.close();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(sockets()).toBe(before + 1);
});

test("a message comes at once, and those that come too fast come together, to their own group", async () => {
  const service = inject(MessagesWebsocketService);
  const heard: string[] = [];
  const listen = (groupId: string) =>
    service.connectToGroup({
      groupId,
      onMessage: ({ id }) => heard.push(`${groupId} ${id}`),
      onConnected: () => undefined,
    });
  const write = (id: string) => {
    // The client hands a MESSAGE to the callback whose subscription id it carries. That id is read
    // from the last frame sent, which must therefore be the SUBSCRIBE.
    const subscription = /\nid:(.*)/.exec(last().sent.at(-1)!)![1];
    const headers = `subscription:${subscription}\nmessage-id:${id}`;
    last().onmessage!({ data: `MESSAGE\n${headers}\n\n{"id":"${id}"}\0` });
  };
  listen("g1");
  await vi.advanceTimersByTimeAsync(0);
  last().accept();
  ["m1", "m2", "m3"].forEach(write);
  expect(heard).toEqual(["g1 m1"]);
  await vi.advanceTimersByTimeAsync(100);
  expect(heard).toEqual(["g1 m1", "g1 m2", "g1 m3"]);

  ["m4", "m5"].forEach(write);
  // Changing groups hands over what still waits before the listener is replaced, so no time has to
  // pass and nothing lands in g2.
  listen("g2");
  expect(heard.slice(3)).toEqual(["g1 m4", "g1 m5"]);
  service.close();
});

test.each([
  { isInBrowser: true, target: window },
  { isInBrowser: false, target: document },
])("the line is known to be down (in the browser: $isInBrowser)", ({ isInBrowser, target }) => {
  Config.IsBuildTargetBrowser = isInBrowser;
  const service = inject(MessagesWebsocketService);
  // The service asks for its connection events once, in the constructor, so the flag can go back
  // before a check may fail.
  Config.IsBuildTargetBrowser = true;
  target.dispatchEvent(new Event("offline"));
  expect(service.status).toBe("offline");
  target.dispatchEvent(new Event("online"));
  expect(service.status).toBe("connecting");
});
