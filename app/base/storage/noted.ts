import { toRaw } from "vue";

/** Leads to a changed value: by the name of an entry, an item in it, and a field of that. */
export type Path = readonly [name: string, ...keys: string[]];
const DEPTH = 3;
export type PlainRecord = Record<string, unknown>;

const plainOf = new WeakMap<object, object>();

/** The plain object behind one that `noted` has answered; anything else as it is. */
export function toPlain<T>(value: T): T {
  return (typeof value === "object" && value !== null && (plainOf.get(value) as T)) || value;
}

/** A list that was put into another order holds live entries. Kept as they are, each would be wrapped once more. */
function dataOf(value: unknown): unknown {
  const data = toPlain(value);
  if (!Array.isArray(data)) return data;
  const entries = data.map((entry) => toPlain(toRaw(entry)));
  return entries.some((entry, index) => entry !== data[index]) ? entries : data;
}

/** A thin proxy around plain data that tells what was changed in it, however deep the change was made. */
export function noted<T extends object>(data: T, onChange: (path: Path) => void): T {
  const proxies = new WeakMap<object, object>();
  const places = new WeakMap<object, Path>();

  const handler: ProxyHandler<PlainRecord> = {
    get(target, key, receiver) {
      const value = Reflect.get(target, key, receiver);
      return typeof key === "string" && isData(value) ? wrap(value, placeIn(target, key)) : value;
    },
    set(target, key, value) {
      if (typeof key !== "string") return Reflect.set(target, key, value);
      if (typeof value !== "object" && target[key] === value) return true;
      target[key] = dataOf(value);
      onChange(placeIn(target, key));
      return true;
    },
    deleteProperty(target, key) {
      const isChange = typeof key === "string" && key in target;
      const isDeleted = Reflect.deleteProperty(target, key);
      if (isChange) onChange(placeIn(target, key));
      return isDeleted;
    },
  };

  function placeIn(parent: object, key: string): Path {
    const place = places.get(parent);
    if (!place) return [key];
    return place.length < DEPTH ? [...place, key] : place;
  }

  function wrap(value: object, place?: Path): object {
    if (place) places.set(value, place);
    let proxy = proxies.get(value);
    if (!proxy) {
      proxy = new Proxy(value as PlainRecord, handler);
      proxies.set(value, proxy);
      plainOf.set(proxy, value);
    }
    return proxy;
  }

  return wrap(data) as T;
}

/** A map by ids, which are not ours: without a prototype, "constructor" is one like others. */
export function emptyMap(): PlainRecord {
  return Object.create(null) as PlainRecord;
}

export function isRecord(value: unknown): value is PlainRecord {
  return isData(value) && !Array.isArray(value);
}

function isData(value: unknown): value is object {
  if (typeof value !== "object" || value === null) return false;
  if (Array.isArray(value)) return true;
  const prototype = Object.getPrototypeOf(value);
  return prototype === Object.prototype || (prototype === null && value !== Object.prototype);
}
