import { watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { t, type TextKey } from "@/base/language/texts";
import { SharedLoad } from "@/base/records/shared-load";
import { plain } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import { getTextWithoutHtmlTags } from "@/base/utils/plain-text";
import type { BadgeValue } from "@/common/badges/badge";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { UserCacheService } from "@/common/users/user-cache.service";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { Message } from "./message";
import { MessagesDataService } from "./messages-data.service";
import { isShown, readSystemMessage } from "./system-message";

const SENT: Record<Message["messageType"], TextKey> = {
  TEXT: "dashboard.newest_entry.label.document_or_image_sent",
  IMAGE: "dashboard.newest_entry.label.image_sent",
  DOCUMENT: "dashboard.newest_entry.label.document_sent",
  VOICE: "dashboard.newest_entry.label.voicemessage_sent",
};

/** What the app tells of events, by the type of its message. */
const EVENTS = new Map<string, TextKey>([
  ["EVENT_NEW", "dashboard.newest_entry.label.event_poll_new"],
  ["EVENT_UPDATED_VOTE", "dashboard.newest_entry.label.event_poll_updated"],
  ["EVENT_UPDATED_FINALIZED", "dashboard.newest_entry.label.event_poll_updated"],
  ["EVENT_FINALIZED", "dashboard.newest_entry.label.event_finalized"],
  ["EVENT_CANCELED", "dashboard.newest_entry.label.event_canceled"],
  ["EVENT_DELETED", "dashboard.newest_entry.label.event_deleted"],
]);

/** So many messages are asked for, one time after the other, until people see one of them. */
const SEARCHED = [5, 100];
/** So many groups are searched at most each time, the newest first: hundreds may end with what nobody sees. */
const MOST_GROUPS = 20;
/** In milliseconds. Nobody tells of words that others delete meanwhile. */
const WORDS_HOLD = 60_000;

/** What stands in lists below the names of groups and chats: the last message, and who wrote it. */
export class NewestEntriesService {
  private readonly groups = inject(GroupCacheService);
  private readonly data = inject(MessagesDataService);
  private readonly users = inject(UserCacheService);
  /** How many lists are in front. */
  private followers = 0;
  /** Before which message the last words were asked for, and until when they hold. */
  private readonly asked = new WeakMap<GroupWrapper, { id: string; until: number }>();
  /** How many searches have begun: the latest one goes on where another one is. */
  private searches = 0;
  private readonly latest = new SharedLoad(async () => {
    const [messages] = await inject(ServerErrorService).logged(
      "GroupCacheService: Error loading latest messages for groups",
      Promise.all([this.data.listLatestMessagesForGroups(), this.groups.doGroupsExist()]),
    );
    return () => {
      // Some networks answer with success, and with nothing.
      if (!messages) return;
      for (const wrapper of this.groups.getGroupWrappers()) {
        this.show(wrapper, messages[wrapper.group.id]);
      }
      void this.searchLastWords(messages);
    };
  });

  constructor() {
    const refreshForLists = () => this.followers > 0 && void this.refresh();
    // Something may be deleted or corrected there.
    appEvents.on("groups:change-group", ({ newActiveGroupWrapper }) => {
      this.asked.delete(newActiveGroupWrapper);
    });
    appEvents.on("badges:groups", ({ id }) => {
      const wrapper = this.groups.getGroupWrapper(id);
      if (wrapper) this.asked.delete(wrapper);
      refreshForLists();
    });
    appEvents.on("app-admin-console-opened-or-closed", refreshForLists);
    // On a first start, a list may be there before anybody knows what the company has.
    watch(() => this.groups.isIncluded, refreshForLists);
    for (const written of ["message:received", "message:new-message-sent"] as const) {
      appEvents.on(written, ({ groupId, message }) => {
        const wrapper = this.groups.getGroupWrapper(groupId);
        if (wrapper) this.show(wrapper, message);
      });
    }
  }

  /** A list that comes to the front gets the present entries, and new ones until what this answers is called. */
  follow(): () => void {
    this.followers++;
    void this.refresh();
    return () => this.followers--;
  }

  async refresh(): Promise<void> {
    if (!this.groups.isIncluded) return;
    try {
      await this.latest.runAgain();
    } catch {
      // What is known stays: people read their lists offline, too.
      const text = t("common.label.loading_error");
      for (const wrapper of this.groups.getGroupWrappers()) wrapper.newestEntry ??= { text };
    }
  }

  private show(wrapper: GroupWrapper, message?: Message): void {
    if (!message) {
      delete wrapper.newestEntry;
      return;
    }
    const { creationDate } = message;
    const reaction = newestReaction(wrapper, creationDate);
    const text = reaction
      ? [reaction.payload?.type, t("common.label.new_reaction")].filter(Boolean).join(" ")
      : describe(message);
    const userId = reaction ? reaction.originatorUserId : message.userId;
    const author = userId && this.users.plainUsers[userId]?.smallProfile.userDisplayName;
    // Plain data tells much faster than live objects that nothing has changed.
    const { newestEntry, newestBadgeDate = "" } = plain(wrapper);
    if (!(Date.parse(newestBadgeDate) >= creationDate)) {
      wrapper.newestBadgeDate = new Date(creationDate).toISOString();
    }
    if (!reaction && !isShown(message)) return;
    if (!isEqual(newestEntry, { text, author })) wrapper.newestEntry = { text, author };
    if (userId && !author) void this.nameAuthor(wrapper, userId);
  }

  /** Whoever answers an invitation says nothing in the chat: the last words before that stand in the lists. */
  private async searchLastWords(newest: Record<string, Message>): Promise<void> {
    const search = ++this.searches;
    const unseen = Object.entries(newest)
      .filter(([, message]) => !isShown(message))
      .sort(([, one], [, other]) => other.creationDate - one.creationDate);
    let room = MOST_GROUPS;
    for (const [groupId, { id }] of unseen) {
      const wrapper = this.groups.getGroupWrapper(groupId);
      if (!wrapper || this.isAsked(wrapper, id)) continue;
      if (room-- === 0 || search !== this.searches || this.followers === 0) return;
      this.asked.set(wrapper, { id, until: Date.now() + WORDS_HOLD });
      const { newestEntry } = wrapper;
      try {
        const lastWords = await this.loadLastWords(groupId);
        // Somebody may have written meanwhile.
        if (lastWords !== null && newestEntry === wrapper.newestEntry)
          this.show(wrapper, lastWords);
      } catch {
        // What is known stays.
        this.asked.delete(wrapper);
      }
    }
  }

  private isAsked(wrapper: GroupWrapper, messageId: string): boolean {
    const asked = this.asked.get(wrapper);
    return asked?.id === messageId && Date.now() < asked.until;
  }

  /** Answers null where they lie further back than anybody looks. */
  private async loadLastWords(groupId: string): Promise<Message | undefined | null> {
    for (const count of SEARCHED) {
      const messages = await this.data.listNew(groupId, count);
      const last = messages.findLast(isShown);
      if (last || messages.length < count) return last;
    }
    return null;
  }

  private async nameAuthor(wrapper: GroupWrapper, userId: string): Promise<void> {
    const entry = wrapper.newestEntry;
    const { smallProfile } = await this.users.getUser(userId);
    if (entry && entry === wrapper.newestEntry) entry.author = smallProfile.userDisplayName;
  }
}

/** One to the person's own messages that has come after the last message. */
function newestReaction({ badgesFromServer }: GroupWrapper, time: number): BadgeValue | undefined {
  const reactions = badgesFromServer?.messageReactionNew?.values;
  return reactions?.find(({ createdAt }) => Date.parse(createdAt) > time);
}

function describe(message: Message): string {
  const { systemMessage, messageType, content } = message;
  if (systemMessage) {
    const event = EVENTS.get(readSystemMessage(message)?.type ?? "");
    return event ? t(event) : "";
  }
  const text = messageType === "TEXT" ? getTextWithoutHtmlTags(content).trim() : "";
  return text || t(SENT[messageType] ?? "dashboard.newest_entry.label.message_sent");
}
