import type { Group, NewGroup } from "../../app/common/groups/group";
import type { GroupRestrictions } from "../../app/common/groups/group-data.service";
import type { Restriction } from "../../app/common/users/restriction";
import { setIn } from "../lists";
import { ofWorld } from "../of-world";
import { reaches } from "../user/people";
import { nobody } from "../user/restrictions";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import { type FirstGroup, readFirstGroups } from "./first-groups";
import { makeGroups } from "./many-groups";

const HOUR = 3_600_000;
/** Where the company was made larger, one group has so many members. */
const CROWD = 400;

export const groupsOf = ofWorld((world) => new Groups(world));

interface KeptGroup {
  tenantKey: string;
  group: Group;
  /** The ids of those who have marked it, and of those who don't want to see the chat. */
  favoriteOf: Set<string>;
  hiddenBy: Set<string>;
}

/** The groups and chats of all companies, and what people may do in them. */
class Groups {
  private readonly all: KeptGroup[] = [];
  private count = 0;

  constructor(private readonly world: World) {
    const founderIds = world.usersOf("corvane").map(({ id }) => id);
    const first = readFirstGroups(world);
    if (founderIds.length > CROWD) first.push(crowdOf(founderIds));
    first.push(...makeGroups(world.wish.groups, world.named("anna").id, founderIds));
    first.forEach((group, index) => {
      const founder = world.user(group.ownerRestriction.userIds[0]!)!;
      this.add(group, founder, Date.now() - (first.length - index) * 150 * HOUR);
    });
  }

  /** The groups in which the person is, as the person gets them. */
  of(user: DemoUser): Group[] {
    return this.all
      .filter((kept) => this.isMember(user, kept) && !kept.hiddenBy.has(user.id))
      .map((kept) => recordFor(user, kept));
  }

  /** The groups that the administrators look after, also those in which they are not. */
  managedFor(admin: DemoUser): Group[] {
    return this.all
      .filter(({ tenantKey, group }) => tenantKey === admin.tenantKey && group.managed)
      .map((kept) => recordFor(admin, kept));
  }

  /** One of the person's groups, also a hidden one, or one that the person looks after. */
  find(user: DemoUser, groupId: string): Group | undefined {
    const kept = this.all.find(({ group }) => group.id === groupId);
    const isCaredFor = user.admin && kept?.group.managed && kept.tenantKey === user.tenantKey;
    return kept && (isCaredFor || this.isMember(user, kept)) ? recordFor(user, kept) : undefined;
  }

  /** The ids of everybody who is in a group. */
  membersOf(groupId: string): string[] {
    const kept = this.kept(groupId);
    const people = this.world.usersOf(kept.tenantKey);
    return people.filter((user) => this.isMember(user, kept)).map(({ id }) => id);
  }

  /** By its name or, for a chat, by all who are in it. */
  named(name: string, members: string[]): Group | undefined {
    const key = (ids: string[]) => ids.toSorted().join();
    return this.all
      .map(({ group }) => group)
      .find(({ rapid, ownerRestriction, ...group }) =>
        rapid ? key(ownerRestriction.userIds) === key(members) : group.name === name,
      );
  }

  /** Owners may, and administrators where they look after the group. */
  mayChange(user: DemoUser, { managed, ownerRestriction }: Group): boolean {
    return this.reaches(ownerRestriction, user) || (user.admin && managed);
  }

  /** Where the group lets them, those with more rights may, too. */
  mayInvite(user: DemoUser, group: Group): boolean {
    const isInviting = this.reaches(group.authorRestriction, user);
    const mayAuthors = group.options?.groupInvitationByAnyUser;
    return this.mayChange(user, group) || Boolean(mayAuthors && isInviting);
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
    const owners = wanted.managed ? userIds : [...new Set([...userIds, founder.id])];
    const present = wanted.rapid && this.chatOf(owners);
    if (present) present.hiddenBy.delete(founder.id);
    const ownerRestriction = { userIds: owners, userGroupIds };
    return recordFor(founder, present || this.add({ ...wanted, ownerRestriction }, founder));
  }

  /** Answers the group as it is then. Everybody loads a record anew that says it is later. */
  change(groupId: string, user: DemoUser, changes: Partial<Group>): Group {
    const kept = this.kept(groupId);
    const lastModified = new Date().toISOString();
    Object.assign(kept.group, changes, { lastModified, lastModifiedBy: user.id });
    return recordFor(user, kept);
  }

  mark(groupId: string, user: DemoUser, mark: "favoriteOf" | "hiddenBy", isSet = true): Group {
    const kept = this.kept(groupId);
    setIn(kept[mark], user.id, isSet);
    return recordFor(user, kept);
  }

  /** Whoever has hidden a chat misses nothing that is written there. */
  showToAll(groupId: string): void {
    this.kept(groupId).hiddenBy.clear();
  }

  delete(groupId: string): void {
    this.all.splice(this.all.indexOf(this.kept(groupId)), 1);
  }

  /** Chats still tell with whom they were. The last owner of a group stays named: it must have one. */
  leaveAll(user: DemoUser): void {
    for (const { group } of this.all) {
      const { ownerRestriction, authorRestriction, readerRestriction } = group;
      const restrictions = [ownerRestriction, authorRestriction, readerRestriction];
      const isNamed = restrictions.some(({ userIds }) => userIds.includes(user.id));
      const { userIds, userGroupIds } = ownerRestriction;
      const isLastOwner = userIds.join() === user.id && userGroupIds.length === 0;
      const mayLeave = !group.rapid && (group.managed || !isLastOwner);
      if (isNamed && mayLeave) this.change(group.id, user, without(user.id, group));
    }
  }

  private kept(groupId: string): KeptGroup {
    return this.all.find(({ group }) => group.id === groupId)!;
  }

  private isMember(user: DemoUser, { tenantKey, group }: KeptGroup): boolean {
    const { ownerRestriction, authorRestriction, readerRestriction } = group;
    const restrictions = [ownerRestriction, authorRestriction, readerRestriction];
    return tenantKey === user.tenantKey && restrictions.some((one) => this.reaches(one, user));
  }

  private chatOf(userIds: string[]): KeptGroup | undefined {
    const key = (ids: string[]) => ids.toSorted().join();
    return this.all.find(
      ({ group }) => group.rapid && key(group.ownerRestriction.userIds) === key(userIds),
    );
  }

  private add(wanted: NewGroup, founder: DemoUser, time = Date.now()): KeptGroup {
    const { name, rapid, description = "", options, ownerRestriction } = wanted;
    const createdAt = new Date(time).toISOString();
    const group: Group = {
      id: `g${++this.count}`,
      name,
      description,
      options,
      rapid,
      managed: wanted.managed ?? false,
      favorite: false,
      ownerRestriction,
      authorRestriction: wanted.authorRestriction ?? nobody(),
      readerRestriction: wanted.readerRestriction ?? nobody(),
      createdAt,
      creationDate: time,
      createdBy: founder.id,
      lastModified: createdAt,
      lastModifiedBy: founder.id,
    };
    const { tenantKey } = founder;
    const kept = { tenantKey, group, favoriteOf: new Set<string>(), hiddenBy: new Set<string>() };
    this.all.push(kept);
    return kept;
  }

  private reaches(restriction: Restriction, user: DemoUser): boolean {
    return reaches(this.world, restriction, user);
  }
}

export function without(userId: string, group: Group): GroupRestrictions {
  const rest = ({ userIds, userGroupIds }: Restriction): Restriction => ({
    userIds: userIds.filter((id) => id !== userId),
    userGroupIds,
  });
  return {
    readerRestriction: rest(group.readerRestriction),
    authorRestriction: rest(group.authorRestriction),
    ownerRestriction: rest(group.ownerRestriction),
  };
}

function recordFor(user: DemoUser, { group, favoriteOf }: KeptGroup): Group {
  return { ...group, favorite: favoriteOf.has(user.id) };
}

const crowdOf = ([founder = "", ...others]: string[]): FirstGroup => ({
  name: "Summer festival of all sites, with families, friends and everybody who helps to set it up",
  description: "<p>Who brings what, and who drives with whom</p>",
  rapid: false,
  options: { color: "2", groupInvitationByAnyUser: true },
  ownerRestriction: { userIds: [founder], userGroupIds: [] },
  authorRestriction: nobody(),
  readerRestriction: { userIds: others.slice(0, CROWD - 1), userGroupIds: [] },
});
