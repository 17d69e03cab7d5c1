import type { Group, NewGroup } from "../../app/common/groups/group";
import type { Restriction } from "../../app/common/users/restriction";
import { ofWorld } from "../of-world";
import { isMember } from "../user/people";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import { readFirstGroups } from "./first-groups";

const NOBODY: Restriction = { userIds: [], userGroupIds: [] };
const HOUR = 3_600_000;

export const groupsOf = ofWorld((world) => new Groups(world));

/** The groups and chats of all companies, and what people may do in them. */
export class Groups {
  private readonly all: { tenantKey: string; group: Group }[] = [];

  constructor(private readonly world: World) {
    const founders = world.users.filter(({ tenantKey }) => tenantKey === "corvane");
    const idOf = (name: string) => {
      const founder = founders.find(({ username }) => username.startsWith(`${name}@`));
      if (!founder) throw new Error(`Nobody is called ${name}`);
      return founder.id;
    };
    const first = readFirstGroups(idOf);
    first.forEach((group, index) => {
      const founder = world.user(group.ownerRestriction.userIds[0]!)!;
      this.add(group, founder, Date.now() - (first.length - index) * 150 * HOUR);
    });
  }

  /** The groups in which the person is, as the person gets them. */
  of(user: DemoUser): Group[] {
    return this.all
      .filter(({ tenantKey, group }) => {
        const { ownerRestriction, authorRestriction, readerRestriction } = group;
        const restrictions = [ownerRestriction, authorRestriction, readerRestriction];
        return tenantKey === user.tenantKey && restrictions.some((one) => this.reaches(one, user));
      })
      .map(({ group }) => group);
  }

  /** As the token says it. */
  rightsOf(user: DemoUser): string[] {
    return this.of(user).flatMap(({ id, ownerRestriction, authorRestriction }) => [
      `M#${id}`,
      ...(this.reaches(ownerRestriction, user) ? [`O#${id}`] : []),
      ...(this.reaches(authorRestriction, user) ? [`GA#${id}`] : []),
    ]);
  }

  /** Whoever creates a group owns it. People who have a chat already get that one. */
  create(wanted: NewGroup, founder: DemoUser): Group {
    const { userIds, userGroupIds } = wanted.ownerRestriction;
    const owners = [...new Set([...userIds, founder.id])];
    const present = wanted.rapid && this.chatOf(owners);
    return (
      present ||
      this.add({ ...wanted, ownerRestriction: { userIds: owners, userGroupIds } }, founder)
    );
  }

  private chatOf(userIds: string[]): Group | undefined {
    const key = (ids: string[]) => ids.toSorted().join();
    return this.all
      .map(({ group }) => group)
      .find(
        ({ rapid, ownerRestriction }) => rapid && key(ownerRestriction.userIds) === key(userIds),
      );
  }

  private add(wanted: NewGroup, founder: DemoUser, time = Date.now()): Group {
    const { name, rapid, description = "", options, ownerRestriction } = wanted;
    const createdAt = new Date(time).toISOString();
    const group: Group = {
      id: `g${this.all.length + 1}`,
      name,
      description,
      options,
      rapid,
      managed: false,
      favorite: false,
      ownerRestriction,
      authorRestriction: wanted.authorRestriction ?? NOBODY,
      readerRestriction: wanted.readerRestriction ?? NOBODY,
      createdAt,
      creationDate: time,
      createdBy: founder.id,
      lastModified: createdAt,
      lastModifiedBy: founder.id,
    };
    this.all.push({ tenantKey: founder.tenantKey, group });
    return group;
  }

  private reaches({ userIds, userGroupIds }: Restriction, user: DemoUser): boolean {
    const { userGroups } = this.world.company(user.tenantKey)!;
    return (
      userIds.includes(user.id) ||
      userGroups.some((group) => userGroupIds.includes(group.id) && isMember(user, group))
    );
  }
}
