import { type Company, makeCompanies } from "./company/companies";
import { type DemoUser, makeUsers } from "./company/users";

/** All that the demo back end knows, in memory. Every server has a world of its own. */
export class World {
  readonly companies: Company[] = makeCompanies();
  readonly users: DemoUser[] = makeUsers();

  company(tenantKey?: string): Company | undefined {
    return this.companies.find(({ properties }) => properties.tenantKey === tenantKey);
  }

  user(id: string): DemoUser | undefined {
    return this.users.find((user) => user.id === id);
  }
}
