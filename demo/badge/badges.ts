/*
 * Keeps for each person a list of news, seen or unseen, and sums it up by place as badges. A
 * person's record is made when first needed, from what the world held before this service started;
 * later news come in through raise, called by other services or by the message listener. Reading
 * only flips the seen flag, so the history stays whole while the numbers go down. Both answers
 * first let the clock bring news that are due.
 */
import type {
  BadgeHistory,
  BadgeHistoryEntry,
  BadgeKey,
  BadgesFromServer,
  BadgesResponse,
} from "../../app/common/badges/badge";
import type { Message } from "../../app/common/messages/message";
import { articlesOf } from "../content/articles";
import { channelsOf } from "../content/channels";
import { formNewsBefore } from "../flow/form-news";
import { formsOf } from "../flow/forms";
import { groupsOf } from "../group/groups";
import { setIn } from "../lists";
import { messagesOf } from "../message/messages";
import { ofWorld } from "../of-world";
import type { DemoUser } from "../user/users";
import type { World } from "../world";

const HOUR = 3_600_000;

export const badgesOf = ofWorld((world) => new Badges(world));

/** What has happened, and who has done it. */
export type DemoNews = Omit<BadgeHistoryEntry, "seen" | "createdAt" | "originatorUserId">;

interface KeptFor {
  /** The newest first. */
  entries: BadgeHistoryEntry[];
  /**
   * An ISO date, set by look when the person opens the history.
   */
  lastDisplay: string;
  /** The groups that the person knows, and those to come back to. */
  seenGroups: Set<string>;
  unreadGroups: Set<string>;
}

/**
 * Leads from the topType of an entry to the part of the answer that its badge belongs in.
 */
const FIELDS = {
  group: "badges",
  channel: "channelBadges",
  taskContainer: "taskContainerBadges",
  form: "formBadges",
  dispatch: "dispatchMappingBadges",
} as const;

/** What the group is told of its members. */
const MEMBER_NEWS: Record<string, "memberNew" | "memberAdminNew" | undefined> = {
  GROUP_INVITATION_JOINED: "memberNew",
  GROUP_ADMIN_ADDED: "memberAdminNew",
};

/** What is new for everybody. Other services raise it, and people take it away by reading. */
class Badges {
  private readonly kept = new Map<string, KeptFor>();
  /**
   * The border between the two sources of news: firstEntries and firstPosts take only what is
   * older, so that what is raised later does not come twice.
   */
  private readonly start = Date.now();

  constructor(private readonly world: World) {
    // Field initializers run before this, so the start is already set when the first message is
    // heard.
    messagesOf(world).listen((groupId, message) => this.noteMessage(groupId, message));
  }

  /** Tells people of something, but for whoever has done it. */
  raise(news: DemoNews, originator: string, userIds: string[]): void {
    const createdAt = new Date().toISOString();
    for (const userId of userIds) {
      if (userId === originator) continue;
      // Each person gets an object of their own, because read changes seen in place; a shared one
      // would be read for everybody at once.
      const entry = { ...news, createdAt, originatorUserId: originator, seen: false };
      // Put in front to keep the newest first. For somebody without a record yet, the older
      // entries are made before this one is added.
      this.for(userId).entries.unshift(entry);
    }
  }

  /** The person has seen all that this is true of. */
  read(userId: string, isSeen: (entry: BadgeHistoryEntry) => boolean): void {
    // Entries are marked and not removed, so historyFor still shows them.
    for (const entry of this.for(userId).entries) if (isSeen(entry)) entry.seen = true;
  }

  /** For a post or form that is gone. */
  forget(goneId: string): void {
    // Only people with a record have entries to mark; for the others the list is not made yet.
    for (const userId of this.kept.keys()) {
      this.read(userId, ({ id, parentId }) => id === goneId || parentId === goneId);
    }
  }

  readAll(userId: string): void {
    this.read(userId, () => true);
    const kept = this.for(userId);
    kept.unreadGroups.clear();
    // Taken from the groups of this moment: one joined later is missing here and so counts as new
    // again.
    kept.seenGroups = new Set(this.groupIds(userId));
  }

  markGroup(userId: string, groupId: string, mark: "seenGroups" | "unreadGroups", isSet = true) {
    setIn(this.for(userId)[mark], groupId, isSet);
  }

  look(userId: string): void {
    this.for(userId).lastDisplay = new Date().toISOString();
  }

  historyFor(userId: string): BadgeHistory {
    this.followClock();
    const { entries, lastDisplay } = this.for(userId);
    return { lastDisplay, badges: entries };
  }

  /** Also of places where nothing is unread any more: what is missing would keep its number. */
  answerFor(userId: string): BadgesResponse {
    // Must precede the loop below, which works on a reversed copy and would miss news added after
    // it.
    this.followClock();
    const { entries, seenGroups, unreadGroups } = this.for(userId);
    const answer: Required<BadgesResponse> = {
      badges: {},
      channelBadges: {},
      taskContainerBadges: {},
      formBadges: {},
      dispatchMappingBadges: {},
    };
    // Each group gets a record even without news. Its date is that of the last message, or of the
    // group itself while nobody has written.
    for (const group of groupsOf(this.world).of(this.world.user(userId)!)) {
      const last = messagesOf(this.world).of(group.id).at(-1)?.creationDate;
      answer.badges[group.id] = {
        lastModifiedDisplay: new Date(last ?? group.creationDate).toISOString(),
        groupSeen: seenGroups.has(group.id) || group.createdBy === userId,
        groupUnread: unreadGroups.has(group.id),
      };
    }
    // One object can serve all forms, since withEntry makes a new record instead of changing the
    // one it gets.
    const quiet = { lastModifiedDisplay: new Date(this.start).toISOString() };
    for (const { id } of formsOf(this.world).templates.visibleTo(this.world.user(userId)!)) {
      answer.formBadges[id] = quiet;
    }
    // From old to new, so that the values of a badge stand in order of time and its lastModified
    // ends up as that of the newest unread entry.
    for (const entry of entries.toReversed()) {
      const places = answer[FIELDS[entry.topType]] as Record<string, BadgesFromServer>;
      // The person has left that group.
      if (entry.topType === "group" && !places[entry.topId]) continue;
      places[entry.topId] = withEntry(places[entry.topId], entry);
    }
    return answer;
  }

  /** Some news come by themselves. */
  private followClock(): void {
    articlesOf(this.world).followClock();
    formsOf(this.world).sendings.followClock();
  }

  /**
   * The id must belong to a user of the world. On the first call all present groups count as seen,
   * so only those joined afterwards show up as new.
   */
  private for(userId: string): KeptFor {
    const present = this.kept.get(userId);
    if (present) return present;
    const kept: KeptFor = {
      entries: this.firstEntries(this.world.user(userId)!),
      lastDisplay: new Date(this.start - 2 * HOUR).toISOString(),
      seenGroups: new Set(this.groupIds(userId)),
      unreadGroups: new Set(),
    };
    this.kept.set(userId, kept);
    return kept;
  }

  private groupIds(userId: string): string[] {
    return groupsOf(this.world)
      .of(this.world.user(userId)!)
      .map(({ id }) => id);
  }

  /** Whoever has written in a group has read what stood there before, and everybody what is old. */
  private firstEntries(user: DemoUser): BadgeHistoryEntry[] {
    const ofGroups = this.groupIds(user.id).flatMap((groupId) => {
      const messages = messagesOf(this.world)
        .of(groupId)
        .filter(({ creationDate }) => creationDate < this.start);
      // The last message of the person, or -1 if there is none; then only the age decides what is
      // seen.
      const own = messages.findLastIndex(({ userId }) => userId === user.id);
      return messages.flatMap((message, index) => {
        const news = newsOf(groupId, message);
        if (!news || message.userId === user.id) return [];
        // If the person wrote message 3, messages 0 to 2 are seen; message 4 is unseen unless it
        // is more than three hours older than the start. This needs the messages in order of time.
        const seen = index < own || message.creationDate < this.start - 3 * HOUR;
        const createdAt = new Date(message.creationDate).toISOString();
        return { ...news, createdAt, originatorUserId: message.userId, seen };
      });
    });
    const ofForms = formNewsBefore(formsOf(this.world), user, this.start);
    // ISO dates in one format sort as text just as they do in time. Comparing the other with the
    // one puts the newest first, as the record demands.
    return [...ofGroups, ...this.firstPosts(user), ...ofForms].sort((one, other) =>
      other.createdAt.localeCompare(one.createdAt),
    );
  }

  private firstPosts(user: DemoUser): BadgeHistoryEntry[] {
    const channelIds = channelsOf(this.world)
      .of(user)
      .map(({ id }) => id);
    return articlesOf(this.world)
      .published(channelIds)
      .filter(({ article }) => {
        // Everybody is told of later ones.
        const isOld = Date.parse(article.publishedAt!) < this.start;
        return isOld && article.authorUserId !== user.id;
      })
      .map(({ article }) => {
        const createdAt = article.publishedAt!;
        return {
          type: "articlePublished",
          id: article.id,
          topType: "channel",
          topId: article.channelId,
          createdAt,
          originatorUserId: article.authorUserId,
          seen: Date.parse(createdAt) < this.start - 3.5 * HOUR,
        };
      });
  }

  /**
   * An ordinary message is news for the group. A system message carries JSON with a type and a
   * value; types not handled below raise nothing.
   */
  private noteMessage(groupId: string, message: Message): void {
    const members = groupsOf(this.world).membersOf(groupId);
    if (!message.systemMessage) {
      const news = newsOf(groupId, message);
      if (news) this.raise(news, message.userId, members);
      return;
    }
    const { type, value } = JSON.parse(message.content) as { type: string; value?: unknown };
    const place = { topType: "group", topId: groupId } as const;
    if (type === "MESSAGE_REACTION_NEW") {
      // The reaction bears the id of the message it belongs to, which leads to the author, the
      // only one to be told. Raise leaves out authors who react to themselves.
      const author = messagesOf(this.world).find(groupId, message.id)!.userId;
      const payload = { type: String(value) };
      const reaction = { ...place, type: "messageReactionNew", id: message.id, payload } as const;
      this.raise(reaction, message.userId, [author]);
    } else if (type === "MESSAGE_DELETED") {
      // Marks every entry with that id, so reactions to the deleted message go as well.
      for (const id of members) this.read(id, (entry) => entry.id === message.id);
    } else if (MEMBER_NEWS[type]) {
      const { memberId } = value as { memberId: string };
      // New members or admins need no news of themselves; raise also leaves out whoever has added
      // them.
      const others = members.filter((id) => id !== memberId);
      this.raise({ ...place, type: MEMBER_NEWS[type], id: memberId }, message.userId, others);
    }
  }
}

function newsOf(groupId: string, message: Message): DemoNews | undefined {
  const { id, messageType, systemMessage, content } = message;
  if (systemMessage) return undefined;
  const place = { topType: "group", topId: groupId } as const;
  // A document goes by its content, not by the id of the message, and the call that reads a
  // document is matched against that.
  return messageType === "DOCUMENT"
    ? { ...place, type: "galleryDocumentNew", id: content }
    : { ...place, type: "messageNew", id };
}

/**
 * Adds one entry to the badge of a place and returns a new record. Two unread messages give a
 * messageNew with two values and the date of the second.
 */
function withEntry(
  record: BadgesFromServer = { lastModifiedDisplay: "" },
  entry: BadgeHistoryEntry,
): BadgesFromServer {
  const { id, createdAt, parentId, originatorUserId, payload, seen } = entry;
  const lastModifiedDisplay =
    createdAt > record.lastModifiedDisplay ? createdAt : record.lastModifiedDisplay;
  // A seen entry still moves the date of the place, but adds nothing to its numbers.
  if (seen) return { ...record, lastModifiedDisplay };
  // The badge has another name for this one type; the others share theirs with the entry.
  const key: BadgeKey = entry.type === "articlePublished" ? "articleNew" : entry.type;
  const values = [
    ...(record[key]?.values ?? []),
    { id, createdAt, parentId, originatorUserId, payload },
  ];
  return { ...record, lastModifiedDisplay, [key]: { lastModified: createdAt, values } };
}
