/** A place in a stored record: the entry's name, then the keys down to the changed value. */
type Path = readonly string[];
type Plain = Record<string, unknown>;

const plainOf = new WeakMap<object, object>();

/** The plain object behind one that `noted` has answered; anything else as it is. */
export function toPlain<T>(value: T): T {
  return (typeof value === "object" && value !== null && (plainOf.get(value) as T)) || value;
}

/**
 * A thin proxy around plain data that tells which top entry, and which item in it, was changed,
 * however deep the change was made.
 */
export function noted<T extends object>(data: T, onChange: (path: Path) => void): T {
  const proxies = new WeakMap<object, object>();
  const places = new WeakMap<object, Path>();

  const handler: ProxyHandler<Plain> = {
    get(target, key, receiver) {
      const value = Reflect.get(target, key, receiver);
      return typeof key === "string" && isData(value) ? wrap(value, placeIn(target, key)) : value;
    },
    set(target, key, value) {
      if (typeof key !== "string") return Reflect.set(target, key, value);
      if (typeof value !== "object" && target[key] === value) return true;
      const place = placeIn(target, key);
      // Both the items that were there and those that come count as changed.
      onChange(place);
      target[key] = toPlain(value);
      onChange(place);
      return true;
    },
    deleteProperty(target, key) {
      if (typeof key === "string" && key in target) onChange(placeIn(target, key));
      return Reflect.deleteProperty(target, key);
    },
  };

  function placeIn(parent: object, key: string): Path {
    const place = places.get(parent) ?? [];
    return place.length < 2 ? [...place, key] : place;
  }

  function wrap(value: object, place: Path): object {
    places.set(value, place);
    let proxy = proxies.get(value);
    if (!proxy) {
      proxy = new Proxy(value as Plain, handler);
      proxies.set(value, proxy);
      plainOf.set(proxy, value);
    }
    return proxy;
  }

  return wrap(data, []) as T;
}

function isData(value: unknown): value is object {
  if (typeof value !== "object" || value === null) return false;
  if (Array.isArray(value)) return true;
  const prototype = Object.getPrototypeOf(value);
  return prototype === Object.prototype || (prototype === null && value !== Object.prototype);
}
