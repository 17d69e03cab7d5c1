import type { CustomFieldConfig } from "../app/base/tenant/tenant-properties";
import type { LoginName } from "../app/common/contact/login-name";
import { PasswordCodes } from "./authentication/passwords";
import type { Picture } from "./image/pictures/picture";
import { Mailbox } from "./mailbox";
import { sendFirstCodes } from "./registration/first-codes";
import { Registrations } from "./registration/registrations";
import { type Company, makeCompanies } from "./tenant/companies";
import { makeColleagues } from "./user/colleagues";
import { corvanePeople, lindqvistPeople, northgatePeople } from "./user/first-people";
import { type DemoUser, makeUsers } from "./user/users";

/** All that the demo back end knows, in memory. Every server has a world of its own. */
export class World {
  readonly companies: Company[] = makeCompanies();
  readonly users: DemoUser[];
  /** Uploaded pictures, by the address of their owner below the image service: "user/u1". */
  readonly pictures = new Map<string, Picture>();

  /**
   * What people may do with groups, channels and the like, as their tokens say it: "O#g1" for the owner
   * of the group g1. Each service adds its own.
   */
  readonly grants: ((user: DemoUser) => string[])[] = [];

  readonly mailbox = new Mailbox();
  readonly registrations = new Registrations(this.mailbox);
  readonly passwordCodes = new PasswordCodes(this.mailbox);
  /** Who has just signed in with a company account, by the token of the identity provider. */
  readonly companyLogins = new Map<string, string>();

  /** What the services are to make more of than usual. */
  readonly wish: { groups: number; messages: number; tasks: number };
  private readonly blocked = new Map<string, Set<string>>();

  /**
   * With `people`, the demo company has as many more, to see the app with thousands; with `groups`, Anna is
   * in as many more; with `messages`, the group that everybody is in has as many; with `tasks`, Anna has as
   * many more to do.
   */
  constructor({ people = 0, groups = 0, messages = 0, tasks = 0 } = {}) {
    this.wish = { groups, messages, tasks };
    const colleagues = makeColleagues(people, corvanePeople);
    const [corvane, lindqvist] = this.companies as [Company, Company];
    this.users = [
      ...makeUsers(corvane, "u", [...corvanePeople, ...colleagues]),
      ...makeUsers(lindqvist, "l", lindqvistPeople),
      ...makeUsers(this.company("northgate")!, "n", northgatePeople),
    ];
    sendFirstCodes(this);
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

  /** Everybody who has an account of this company. Whoever is deleted has none any more. */
  usersOf(tenantKey: string): DemoUser[] {
    return this.users.filter((user) => user.tenantKey === tenantKey && user.state !== "DELETED");
  }

  /** Somebody of the demo company, by what stands before the "@" in the address. */
  named(name: string): DemoUser {
    const found = this.usersOf("corvane").find(({ username }) => username?.startsWith(`${name}@`));
    if (!found) throw new Error(`Nobody is called ${name}`);
    return found;
  }

  user(id: string): DemoUser | undefined {
    return this.users.find((user) => user.id === id);
  }

  /** Whose address or number it is. */
  owner(tenantKey: string, { username, mobilePhoneNumber }: LoginName): DemoUser | undefined {
    return this.usersOf(tenantKey).find((user) =>
      username
        ? user.username === username.toLowerCase()
        : mobilePhoneNumber && user.mobilePhoneNumber === mobilePhoneNumber,
    );
  }

  /** Whether a colleague of the person has this value in a profile field. */
  isTaken(customFieldId: string, value: string, person: DemoUser): boolean {
    return this.usersOf(person.tenantKey).some(
      (user) => user !== person && user[`custom${customFieldId}`] === value,
    );
  }

  profileFields({ tenantKey }: DemoUser): CustomFieldConfig[] {
    return this.company(tenantKey)?.properties.tenantConfigProfileFieldResponseList ?? [];
  }
}
