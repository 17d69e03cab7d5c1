import "fake-indexeddb/auto";
import { afterEach, vi } from "vitest";
import { appEvents } from "../app/base/events/app-events";
import { liveData } from "../app/base/storage/stored-entry";
import { forgetServices } from "../app/registry";

afterEach(() => {
  vi.useRealTimers();
  forgetServices();
  appEvents.clear();
  for (const name of Object.keys(liveData)) delete liveData[name];
  localStorage.clear();
});
