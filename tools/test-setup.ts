import "fake-indexeddb/auto";
import { afterEach, vi } from "vitest";
import { appEvents } from "../app/base/events/app-events";
import { vlStorage } from "../app/base/storage/vl-storage";
import { forgetServices } from "../app/registry";

afterEach(() => {
  vi.useRealTimers();
  forgetServices();
  appEvents.clear();
  localStorage.clear();
  for (const name of Object.keys(vlStorage.p))
    delete (vlStorage.p as Record<string, unknown>)[name];
});
