import { makeSearchable } from "../../app/base/utils/make-searchable";
import type { Restriction } from "../../app/common/users/restriction";
import type { User } from "../../app/common/users/user";
import type { UserGroup } from "../../app/common/users/user-group";
import type { World } from "../world";
import type { DemoUser } from "./users";

/** What a search asks for, as it stands in the address. */
export type Criteria = Record<string, string | undefined>;

/** What one person is told of another. Of whoever is deleted, only that. */
export function recordFor(user: DemoUser, asking: DemoUser, world: World): User {
  const { id, state, lastModified } = user;
  if (state === "DELETED") return { id, state, lastModified } as User;
  const { password, wrongPasswords, lockedUntil, looks, tenantKey, ...record } = user;
  void [password, wrongPasswords, lockedUntil, looks, tenantKey];
  return { ...record, blockedByMe: world.blockedBy(asking.id).has(user.id) };
}

/** Changes a person, and says so by the time of the last change. */
export function change(user: DemoUser, changes: Partial<User>): void {
  Object.assign(user, changes, { lastModified: new Date().toISOString() });
}

/** Whether a group names the person, or its rule selects the person's profile. */
export function isMember(user: User, group: Partial<UserGroup>): boolean {
  if (group.additionalUserIds?.includes(user.id)) return true;
  if (!group.userVisibility) return false;
  return Object.entries(group.userVisibility).every(([field, ids]) => {
    const values = (user[field as keyof User] as string | undefined)?.split(",") ?? [];
    return ids.some((id) => values.includes(id));
  });
}

/** Whether a restriction names the person, or one of the person's groups. */
export function reaches(
  world: World,
  { userIds = [], userGroupIds = [] }: Partial<Restriction>,
  user: DemoUser,
): boolean {
  const { userGroups } = world.company(user.tenantKey)!;
  return (
    userIds.includes(user.id) ||
    userGroups.some((group) => userGroupIds.includes(group.id) && isMember(user, group))
  );
}

/** `anyName` looks for words at the beginning of a name, every other criterion anywhere in its field. */
export function findUsers(users: User[], { anyName = "", role, ...criteria }: Criteria): User[] {
  const words = makeSearchable(anyName).split(" ").filter(Boolean);
  return users.filter((user) => {
    const names = [user.firstname, user.lastname, user.alias].map(makeSearchable);
    return (
      words.every((word) => names.some((name) => name.startsWith(word))) &&
      (!role || (role === "ADMIN" ? user.admin : user.superior)) &&
      Object.entries(criteria).every(([field, wanted]) => fits(user[field as keyof User], wanted))
    );
  });
}

function fits(value: unknown, wanted = ""): boolean {
  if (typeof value === "boolean") return String(value) === wanted;
  const area = readArea(wanted);
  if (area) return typeof value === "string" && value !== "" && liesIn(area, JSON.parse(value));
  return makeSearchable(String(value ?? "")).includes(makeSearchable(wanted));
}

interface Area {
  latitude: number;
  longitude: number;
  /** In metres. */
  distance: number;
}

/** Somebody may look for people around a place. */
function readArea(wanted: string): Area | undefined {
  const text = Buffer.from(wanted, "base64url").toString();
  return text.startsWith("{") && text.includes("DISTANCE") ? JSON.parse(text) : undefined;
}

function liesIn(area: Area, { latitude, longitude }: { latitude: number; longitude: number }) {
  const meters = 111_000;
  const east = (longitude - area.longitude) * Math.cos((area.latitude * Math.PI) / 180);
  return Math.hypot(latitude - area.latitude, east) * meters <= area.distance;
}
