import { groupsOf } from "../group/groups";
import type { World } from "../world";
import { change } from "./people";
import type { DemoUser } from "./users";

/** What the person has written stays, and so do the chats. */
export function removeUser(world: World, user: DemoUser): void {
  change(user, { state: "DELETED" });
  groupsOf(world).leaveAll(user);
}
