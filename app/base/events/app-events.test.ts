/*
 * Checks that a failing or ended listener does not disturb the others. Both tests share the
 * app-wide emitter and one event name, so each collects into a list of its own.
 */
import { expect, test, vi } from "vitest";
import { appEvents } from "./app-events";

declare module "./app-events" {
  interface AppEvents {
    "test:event": string;
  }
}

test("listeners are called in their order; one that fails is reported and stops nobody", () => {
  const report = vi.fn();
  vi.stubGlobal("reportError", report);
  const heard: string[] = [];
  const error = new Error("a broken screen");
  appEvents.on("test:event", (text) => heard.push(`first ${text}`));
  appEvents.on("test:event", () => {
    throw error;
  });
  appEvents.on("test:event", (text) => heard.push(`last ${text}`));

  appEvents.emit("test:event", "hello");
  expect(heard).toEqual(["first hello", "last hello"]);
  expect(report).toHaveBeenCalledWith(error);
});

test("who has ended hears nothing more, not even of the event that ends it", () => {
  const heard: string[] = [];
  const listener = () => heard.push("shared");
  const endOnce = appEvents.on("test:event", listener);
  appEvents.on("test:event", listener);
  // Runs only during emit, when endOther has been assigned.
  appEvents.on("test:event", () => endOther());
  const endOther = appEvents.on("test:event", () => heard.push("other"));

  appEvents.emit("test:event", "");
  endOnce();
  endOnce();
  appEvents.emit("test:event", "");
  // The first emit brings two, as a function registered twice has two entries. endOnce removes
  // just its own, even when called twice, so the second emit brings one.
  expect(heard).toEqual(["shared", "shared", "shared"]);
});
