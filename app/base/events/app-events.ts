/**
 * The app-wide events and what they carry. Who raises an event declares it, beside its own code:
 *
 *     declare module "./app-events" {
 *       interface AppEvents { "groups:change-group": { newActiveGroupWrapper?: GroupWrapper } }
 *     }
 */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface AppEvents {}

type Listener<K extends keyof AppEvents> = (payload: AppEvents[K]) => void;
type Payload<K extends keyof AppEvents> = AppEvents[K] extends void ? [] : [payload: AppEvents[K]];

const listeners = new Map<keyof AppEvents, Set<Listener<never>>>();

export const appEvents = {
  /** Calls the listener on every such event until the answered function is called. */
  on<K extends keyof AppEvents>(name: K, listener: Listener<K>): () => void {
    const ofThisName = listeners.get(name) ?? new Set();
    listeners.set(name, ofThisName.add(listener));
    return () => ofThisName.delete(listener);
  },

  /**
   * Calls every listener, in the order of their registration, before it returns. One that fails is
   * reported and keeps the event from nobody.
   */
  emit<K extends keyof AppEvents>(name: K, ...[payload]: Payload<K>): void {
    for (const listener of [...(listeners.get(name) ?? [])]) {
      try {
        (listener as (payload: unknown) => void)(payload);
      } catch (error) {
        reportError(error);
      }
    }
  },

  /** Forgets every listener. For tests. */
  clear(): void {
    listeners.clear();
  },
};
