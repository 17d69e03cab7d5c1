import { onDevice } from "./platform-ready";

/** What early versions of the phone app have kept. */
export const oldStorage = {
  /** Answers nothing in the browser. */
  getAll(): Promise<Record<string, unknown> | undefined> {
    return onDevice((bridge) => bridge.oldStorage.getAll());
  },

  async clear(): Promise<void> {
    await onDevice((bridge) => bridge.oldStorage.clear());
  },
};
