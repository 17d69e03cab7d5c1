import { CallbackList } from "./callback-list";

/**
 * The app-wide events and what they carry. Who raises an event declares it, beside its own code:
 *
 *     declare module "./app-events" {
 *       interface AppEvents { "groups:change-group": { newActiveGroupWrapper?: GroupWrapper } }
 *     }
 */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface AppEvents {}

type Payload<K extends keyof AppEvents> = AppEvents[K] extends void ? [] : [payload: AppEvents[K]];

const lists = new Map<keyof AppEvents, CallbackList<unknown>>();

export const appEvents = {
  /** Calls the listener on every such event until the answered function is called. */
  on<K extends keyof AppEvents>(name: K, listener: (payload: AppEvents[K]) => void): () => void {
    const list = lists.get(name) ?? new CallbackList();
    lists.set(name, list);
    return list.add(listener as (payload: unknown) => void);
  },

  /** Calls every listener, in the order of their registration, before it returns. */
  emit<K extends keyof AppEvents>(name: K, ...[payload]: Payload<K>): void {
    lists.get(name)?.call(payload);
  },

  /** Forgets every listener. For tests. */
  clear(): void {
    lists.clear();
  },
};
