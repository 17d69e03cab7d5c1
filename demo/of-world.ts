import type { World } from "./world";

/**
 * What a service keeps in memory, made on its first use, and for each world anew:
 *
 *     export const groupsOf = ofWorld((world) => new Groups(world));
 */
export function ofWorld<T extends object>(make: (world: World) => T): (world: World) => T {
  const made = new WeakMap<World, T>();
  return (world) => {
    const present = made.get(world) ?? make(world);
    made.set(world, present);
    return present;
  };
}
