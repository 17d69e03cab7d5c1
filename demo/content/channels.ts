import type { Channel, NewChannel } from "../../app/common/channels/channel";
import { setIn } from "../lists";
import { ofWorld } from "../of-world";
import { reaches } from "../user/people";
import { nobody } from "../user/restrictions";
import type { DemoUser } from "../user/users";
import type { World } from "../world";

interface KeptChannel {
  tenantKey: string;
  channel: Channel;
  favoriteOf: Set<string>;
}

export const channelsOf = ofWorld((world) => new Channels(world));

/** The channels of all companies, and what people may do with them. */
class Channels {
  private readonly all: KeptChannel[] = [];
  private count = 0;

  constructor(private readonly world: World) {}

  /** Those that the person may read, as the person gets them. */
  of(user: DemoUser): Channel[] {
    return this.all
      .filter(
        ({ tenantKey, channel }) => tenantKey === user.tenantKey && this.mayRead(user, channel),
      )
      .map((kept) => this.recordFor(user, kept));
  }

  allOf(admin: DemoUser): Channel[] {
    return this.all
      .filter(({ tenantKey }) => tenantKey === admin.tenantKey)
      .map((kept) => this.recordFor(admin, kept));
  }

  idsOf(company: string): string[] {
    const own = this.all.filter(({ tenantKey }) => tenantKey === company);
    return own.map(({ channel }) => channel.id);
  }

  namesOf(channelId: string): Channel["names"] {
    return this.kept(channelId).channel.names;
  }

  find(user: DemoUser, channelId: string): Channel | undefined {
    const channels = user.admin ? this.allOf(user) : this.of(user);
    return channels.find(({ id }) => id === channelId);
  }

  isOwner(user: DemoUser, { ownerRestriction }: Channel): boolean {
    return reaches(this.world, ownerRestriction, user);
  }

  isAuthor(user: DemoUser, { authorRestriction }: Channel): boolean {
    return reaches(this.world, authorRestriction, user);
  }

  mayEdit(user: DemoUser, channelId: string): boolean {
    const channel = this.find(user, channelId)!;
    return user.admin || this.isOwner(user, channel) || this.isAuthor(user, channel);
  }

  mayRead(user: DemoUser, channel: Channel): boolean {
    const isReader = reaches(this.world, channel.readerRestriction, user);
    return isReader || this.isOwner(user, channel) || this.isAuthor(user, channel);
  }

  readersOf(channelId: string): string[] {
    const { channel, tenantKey } = this.kept(channelId);
    return this.world
      .usersOf(tenantKey)
      .filter((user) => this.mayRead(user, channel))
      .map(({ id }) => id);
  }

  /** As the token says it. */
  rightsOf(user: DemoUser): string[] {
    return this.of(user).flatMap((channel) => [
      `CV#${channel.id}`,
      ...(this.isAuthor(user, channel) ? [`CA#${channel.id}`] : []),
      ...(this.isOwner(user, channel) ? [`CO#${channel.id}`] : []),
    ]);
  }

  add(tenantKey: string, wanted: NewChannel): Channel {
    const siblings = this.all.filter(({ channel }) => channel.parentId === wanted.parentId);
    const channel: Channel = {
      ...wanted,
      id: `c${++this.count}`,
      position: wanted.position || siblings.length + 1,
      ownerRestriction: wanted.ownerRestriction ?? nobody(),
      authorRestriction: wanted.authorRestriction ?? nobody(),
      readerRestriction: wanted.readerRestriction ?? nobody(),
      lastModified: new Date().toISOString(),
    };
    this.all.push({ tenantKey, channel, favoriteOf: new Set() });
    return channel;
  }

  change(channelId: string, changes: Partial<Channel>): void {
    const { channel } = this.kept(channelId);
    Object.assign(channel, changes, { lastModified: new Date().toISOString() });
  }

  /** Those below it move up. */
  delete(channelId: string): void {
    this.all.splice(this.all.indexOf(this.kept(channelId)), 1);
    for (const { channel } of this.all) {
      if (channel.parentId === channelId) this.change(channel.id, { parentId: undefined });
    }
  }

  markAsFavorite(user: DemoUser, channelId: string, isFavorite: boolean): void {
    const { favoriteOf } = this.kept(channelId);
    setIn(favoriteOf, user.id, isFavorite);
  }

  private kept(channelId: string): KeptChannel {
    return this.all.find(({ channel }) => channel.id === channelId)!;
  }

  private recordFor(user: DemoUser, { channel, favoriteOf }: KeptChannel): Channel {
    const parent = this.all.some((other) => other.channel.parentId === channel.id);
    return { ...channel, parent, favorite: favoriteOf.has(user.id) };
  }
}
