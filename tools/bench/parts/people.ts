import type { User } from "@/common/users/user";
import { UserCacheService } from "@/common/users/user-cache.service";
import { inject } from "@/registry";

const REFRESHED = 30;

/** Answers how long it takes to take over some people who have changed, as an answer brings them. */
export function refresh(people: User[]): number {
  const users = inject(UserCacheService);
  for (const person of people) users.take(person);
  const changed = people.slice(-REFRESHED).map((user) => ({ ...user, lastname: "Changed" }));
  const answer = JSON.stringify(changed);

  const start = performance.now();
  for (const person of JSON.parse(answer)) users.take(person);
  return performance.now() - start;
}
