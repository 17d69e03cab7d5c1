import { makeColleagues } from "./company/colleagues";
import { type Company, makeCompanies } from "./company/companies";
import { corvanePeople, lindqvistPeople } from "./company/people";
import { type DemoUser, makeUsers } from "./company/users";
import type { Picture } from "./pictures/picture";

/** All that the demo back end knows, in memory. Every server has a world of its own. */
export class World {
  readonly companies: Company[] = makeCompanies();
  readonly users: DemoUser[];
  /** Uploaded pictures, by the address of their owner below the image service: "user/u1". */
  readonly pictures = new Map<string, Picture>();

  private readonly blocked = new Map<string, Set<string>>();

  /** With `people`, the demo company has as many more, to see the app with thousands. */
  constructor({ people = 0 } = {}) {
    const colleagues = makeColleagues(people, corvanePeople);
    const [corvane, lindqvist] = this.companies as [Company, Company];
    this.users = [
      ...makeUsers(corvane, "u", [...corvanePeople, ...colleagues]),
      ...makeUsers(lindqvist, "l", lindqvistPeople),
    ];
  }

  company(tenantKey?: string): Company | undefined {
    return this.companies.find(({ properties }) => properties.tenantKey === tenantKey);
  }

  /** Whom a person has blocked. */
  blockedBy(userId: string): Set<string> {
    const blocked = this.blocked.get(userId) ?? new Set();
    this.blocked.set(userId, blocked);
    return blocked;
  }

  user(id: string): DemoUser | undefined {
    return this.users.find((user) => user.id === id);
  }
}
