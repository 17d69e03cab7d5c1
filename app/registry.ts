import { effectScope, isReactive, markRaw } from "vue";

type Service<T> = new () => T;

const made = new Map<Service<object>, object>();
const beingMade = new Set<Service<object>>();
const toDo: (() => void)[] = [];

/**
 * The one instance of a service, made on its first use. Two services that need each other ask late,
 * in a getter.
 */
export function inject<T extends object>(service: Service<T>): T {
  const present = made.get(service);
  if (present) return present as T;
  if (beingMade.has(service)) {
    throw new Error(`${service.name} is asked for while it is being made: ask in a getter`);
  }
  beingMade.add(service);
  let instance: T;
  try {
    // What a service watches, it watches for ever, whichever screen has asked for it first.
    instance = keep(
      service,
      effectScope(true).run(() => new service())!,
    );
  } finally {
    beingMade.delete(service);
  }
  if (beingMade.size === 0) for (const work of toDo.splice(0)) work();
  return instance;
}

/**
 * What a new service still has to do before anybody uses it. It happens when no service is being made any more,
 * so that it may ask for all of them.
 */
export function onceMade(work: () => void): void {
  if (beingMade.size === 0) work();
  else toDo.push(work);
}

/** Puts a stand-in in the place of a service. For tests. */
export function provide<T extends object>(service: Service<T>, standIn: Partial<T>): void {
  keep(service, standIn as T);
}

/** Forgets every service. For tests. */
export function forgetServices(): void {
  made.clear();
}

function keep<T extends object>(service: Service<T>, instance: T): T {
  // A service without live state stays plain, also where a live object holds it.
  const kept = isReactive(instance) ? instance : markRaw(instance);
  made.set(service, kept);
  return kept;
}
